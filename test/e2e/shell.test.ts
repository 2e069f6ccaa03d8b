/*
 * Runs a small fixture application on the shell and checks how its Electron interface behaves,
 * from windows, navigation and cookies to dialogs and process ends. Through inMain a test sends a
 * function to the application's main process, where handlers note events in the "seen" list that
 * the test then polls. A local site on another origin records request headers and answers as its
 * query asks. The group shares one application, which is brought back to its main window and an
 * empty list before each test. The last three tests start applications of their own.
 */
import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { createServer, type IncomingHttpHeaders } from 'node:http'
import type { AddressInfo } from 'node:net'
import { join } from 'node:path'
import { afterAll, beforeAll, beforeEach, describe, expect, onTestFinished, test } from 'vitest'
import { WebSocketServer } from 'ws'
import { projectRoot } from '../../scripts/paths.ts'
import { isProfileInUse } from '../../shell/browser/profile.ts'
import { type App, startApp } from '../support/app.ts'
import { chooseFromContextMenu, readContextMenu } from '../support/dialogs.ts'
import { buildShellFixture, inMain, type MainScope } from '../support/shellFixture.ts'
import { waitFor } from '../support/waitFor.ts'

/**
 * Keeps the headers of the latest request for each path. The key "socket" has no leading slash, so
 * it can't collide with a path.
 */
const requests = new Map<string, IncomingHttpHeaders>()

// Another origin, without cross-origin headers. Its query says what to answer.
const site = createServer((request, response) => {
  const { pathname, searchParams } = new URL(request.url ?? '', 'http://site')
  requests.set(pathname, request.headers)
  // A preflight gets 405, so a page that is held to the cross-origin rules can't get past it. A
  // location makes a redirect, and otherwise the status parameter decides, with 200 when it is
  // absent.
  response.statusCode =
    request.method === 'OPTIONS'
      ? 405
      : searchParams.has('location')
        ? 302
        : Number(searchParams.get('status') ?? 200)
  response.setHeader('content-type', 'text/html')
  // Every query parameter is also sent as a header. For "?x-answer=42&status=499" the answer has
  // the status 499 and the header x-answer with 42.
  for (const [name, value] of searchParams) response.appendHeader(name, value)
  response.end('<p>site</p>')
})
// The headers of the handshake are all that is needed. Closing at once also tells the page that
// they have been recorded.
new WebSocketServer({ server: site }).on('connection', (socket, { headers }) => {
  requests.set('socket', headers)
  socket.close()
})

let build: Awaited<ReturnType<typeof buildShellFixture>>
let siteUrl: string

beforeAll(async () => {
  build = await buildShellFixture()
  // Port 0 lets the system pick a free port, which is known only once the server listens.
  await once(site.listen(0, '127.0.0.1'), 'listening')
  siteUrl = `http://127.0.0.1:${(site.address() as AddressInfo).port}`
})

afterAll(async () => {
  site.close()
  await build.remove()
})

describe('an application on the shell', () => {
  let app: App
  // Calls through the main page. The function runs in another process, so it can't see variables
  // of the test, and values such as siteUrl must be passed as the argument.
  const run = <Result, Argument = undefined>(
    action: (scope: MainScope, argument: Argument) => Result,
    argument?: Argument,
  ) => inMain(app.mainPage, action, argument)
  const seen = () => run(({ seen }) => seen)

  beforeAll(async () => {
    app = await startApp({ buildDir: build.buildDir })
    // Vitest runs a function returned from beforeAll as the cleanup of the group.
    return () => app.stop()
  })

  beforeEach(() =>
    run(({ electron, main, seen }) => {
      // Destroying a window skips its close event, so a handler left by an earlier test can
      // neither stop it nor add to the list.
      for (const open of electron.BrowserWindow.getAllWindows()) if (open !== main) open.destroy()
      // Emptied in place, because handlers hold on to this same array.
      seen.length = 0
    }).then(() => expect.poll(() => app.windows().length).toBe(1)),
  )

  test('carries structured copies from a page to a utility process and back, over a port', async () => {
    await run(({ electron, main, folder }) => {
      const child = electron.utilityProcess.fork(`${folder}/echo.js`, ['argument'])
      // The page asks for its port with "connect" after its own listener is in place, so the port
      // can't arrive unheard.
      electron.ipcMain.once('connect', () => {
        // The first end stays in the main process and relays to and from the child. The second is
        // transferred to the page.
        const { port1, port2 } = new electron.MessageChannelMain()
        // Messages wait in the port's queue until it is started.
        port1.on('message', ({ data }) => child.postMessage(data)).start()
        child.on('message', (answer) => port1.postMessage(answer))
        main.webContents.postMessage('port', null, [port2])
      })
    })
    // Holds values that JSON would drop or change: undefined, NaN, an infinity, typed arrays and a
    // date. The text adds a quote, a backslash, a null character and a character outside the basic
    // plane.
    const value = {
      absent: undefined,
      numbers: [Number.NaN, Number.NEGATIVE_INFINITY, 1.5, 1_800_000_000_000],
      trace: new Float32Array([1.5, -2]),
      bytes: new Uint8Array([1, 2]),
      at: new Date(0),
      text: '"\\\0é🏁',
    }
    const answer = await app.mainPage.evaluate(
      (sent) =>
        new Promise((resolve) => {
          fixture.on('port', ({ ports: [port] }) => {
            if (!port) return
            port.onmessage = ({ data }) => resolve(data)
            port.postMessage(sent)
          })
          fixture.send('connect')
        }),
      value,
    )
    // The strict comparison also tells an undefined field from a missing one, and a typed array
    // from a plain one.
    expect(answer).toStrictEqual({ data: value, args: ['argument'] })
  })

  test('fails a request with its handler, and a call that it lacks by name', async () => {
    await expect(run(({ main }) => main.setVibrancy(null))).rejects.toThrow(
      "Error invoking remote method 'run': Error: shell: BrowserWindow.setVibrancy is not implemented",
    )
  })

  test('keeps the preload script out of frames, and tells the true origin of a foreign page', async () => {
    await run(({ electron, seen, webPreferences }, url) => {
      const { webContents } = new electron.BrowserWindow({ webPreferences })
      webContents.on('did-frame-finish-load', async (_event, isMain, processId, routingId) => {
        const frame = electron.webFrameMain.fromId(processId, routingId)
        // Collects the globals that the preload script would leave behind. The list must be empty
        // in a frame.
        const names =
          'Object.getOwnPropertyNames(window).filter((n) => /^(fixture|__shell)/.test(n))'
        if (!isMain)
          seen.push([frame?.url.split('/').at(-1), await frame?.executeJavaScript(names)])
      })
      return webContents.loadURL(url)
    }, `${siteUrl}/foreign`)
    const page = await app.waitForWindow(/foreign/)
    // One frame shares the origin of the foreign page and the other lies at the application's own
    // address. Neither may receive the preload script.
    await page.evaluate((mainUrl) => {
      document.body.innerHTML = `<iframe src="/same"></iframe><iframe src="${mainUrl}other"></iframe>`
    }, app.mainPage.url())

    // The frames may finish in either order, so the pairs are turned into an object before they
    // are compared.
    await expect
      .poll(async () => Object.fromEntries((await seen()) as []))
      .toEqual({ same: [], other: [] })
    expect(await inMain(page, ({ event }) => event.senderFrame?.origin)).toBe(siteUrl)
  })

  test('asks before a page navigates, redirects or opens a window, and reports a failed load', async () => {
    await run(({ electron, seen }, url) => {
      const { webContents } = new electron.BrowserWindow({ webPreferences: { partition: 'other' } })
      const note = (name: string) => (event: Electron.Event<{ url: string }>) => {
        seen.push(`${name} ${event.url.split('/').at(-1)}`)
        // The test is on the ending "/refused". The address "/?location=%2Frefused" ends in the
        // encoded form, so its navigation goes ahead, and the redirect that follows is the one
        // refused.
        if (event.url.endsWith('/refused')) event.preventDefault()
      }
      webContents.on('will-navigate', note('navigate')).on('will-redirect', note('redirect'))
      webContents.setWindowOpenHandler(({ url }) => {
        seen.push(`open ${url.split('/').at(-1)}`)
        return { action: 'deny' }
      })
      return webContents.loadURL(url)
    }, `${siteUrl}/start`)
    const page = await app.waitForWindow(/start/)
    const steps = [
      ['location = "/refused"', 'navigate refused'],
      ['location = "/?location=%2Frefused"', 'navigate ?location=%2Frefused', 'redirect refused'],
      ['open("/window")', 'open window'],
      [
        'Object.assign(document.createElement("a"), { href: "/link", target: "_blank" }).click()',
        'open link',
      ],
    ]
    // Each step holds a script and the events it should cause, in order. The list is emptied after
    // each step, so events can't leak into the next.
    for (const [script, ...events] of steps) {
      await page.evaluate(`void (${script})`)
      await expect.poll(seen).toEqual(events)
      await run(({ seen }) => seen.splice(0))
    }
    // No window was added and the page is still at its start, so every refusal took effect.
    await expect
      .poll(() => app.windows().map((one) => one.url()))
      .toEqual([app.mainPage.url(), `${siteUrl}/start`])

    // Nothing is expected to listen on this port. The failure has to arrive twice: as a rejection
    // of loadURL and as an event with the same code.
    const failed = run(({ electron, seen }) => {
      const { webContents } = new electron.BrowserWindow()
      webContents.on('did-fail-load', (_event, code) => seen.push(code))
      return webContents.loadURL('http://127.0.0.1:2/')
    })
    await expect(failed).rejects.toThrow('ERR_CONNECTION_REFUSED (-102)')
    expect(await seen()).toEqual([-102])

    // A window closed while it loads must still settle its promise, or the caller would wait
    // forever.
    const abandoned = run(({ electron, url }) => {
      const closing = new electron.BrowserWindow()
      const loading = closing.loadURL(url)
      closing.close()
      return loading
    })
    await expect(abandoned).rejects.toThrow('ERR_FAILED')
  })

  test("is no web browser, in another site's frame either: keys open nothing, and links are asked about", async () => {
    await run(({ electron, seen }, url) => {
      const { webContents } = new electron.BrowserWindow()
      webContents.setWindowOpenHandler(({ url }) => {
        seen.push(url.split('/').at(-1))
        return { action: 'deny' }
      })
      return webContents.loadURL(url)
    }, `${siteUrl}/outer`)
    const page = await app.waitForWindow(/outer/)
    await page.evaluate(
      (src) => {
        document.body.innerHTML = `<iframe src="${src}"></iframe>`
      },
      `${siteUrl.replace('127.0.0.1', 'localhost')}/inner`,
    )
    const inner = await waitFor('the frame', () => page.frame({ url: /inner/ }) ?? undefined)

    const readPrevented = () => {
      // dispatchEvent returns false when a listener cancelled the event. A synthetic key shows
      // this without setting off what a real one would do.
      const isPrevented = (keys: KeyboardEventInit) =>
        !dispatchEvent(new KeyboardEvent('keydown', { ...keys, cancelable: true }))
      return [
        ...[...'NTPCRW'].filter((letter) =>
          isPrevented({ keyCode: letter.charCodeAt(0), ctrlKey: true, metaKey: true }),
        ),
        ...['ArrowLeft', 'ArrowUp'].filter((key) => isPrevented({ key, altKey: true })),
      ]
    }
    for (const frame of [page, inner]) {
      // N, T and P with the modifier and Alt with the left arrow are held back. C, R, W and Alt
      // with the up arrow go through, in the page and in the frame alike.
      await expect.poll(() => frame.evaluate(readPrevented)).toEqual([...'NTP', 'ArrowLeft'])
    }

    await inner.evaluate(() => void open('/pop-up'))
    await expect.poll(seen).toEqual(['pop-up'])
    // The main window and the outer page: the pop-up was reported but not opened. The frame itself
    // also stays where it was.
    await expect.poll(() => app.windows().length).toBe(2)
    expect(await inner.evaluate(() => document.body.textContent)).toBe('site')
  })

  test('has a history that starts with the first page', async () => {
    await run(({ electron, url }) =>
      new electron.BrowserWindow({ backgroundColor: '#123' }).loadURL(`${url}#/first`),
    )
    const page = await app.waitForWindow('/first')
    // Asks about the focused window, which has to be the one just opened.
    const canGoBack = () =>
      run(({ electron }) =>
        electron.BrowserWindow.getFocusedWindow()?.webContents.navigationHistory.canGoBack(),
      )
    // A length of 1 means that no blank entry precedes the first page, so going back from the
    // second page ends there.
    await expect.poll(() => page.evaluate(() => history.length)).toBe(1)
    await page.evaluate(() => location.assign('#/second'))
    await expect.poll(canGoBack).toBe(true)
    await run(({ electron }) =>
      electron.BrowserWindow.getFocusedWindow()?.webContents.navigationHistory.goBack(),
    )
    await app.waitForWindow('/first')
    await expect.poll(canGoBack).toBe(false)
  })

  test('sizes a window, takes it to full screen and back, and closes its children with it', async () => {
    await run(async ({ electron, url, seen, webPreferences }) => {
      // With x at 1800 and a width of 720 the window reaches past the right edge of the 1920 pixel
      // screen. It has to keep that position through all the changes below.
      const options = { x: 1800, y: 40, width: 720, height: 405, minWidth: 270, webPreferences }
      const parent = new electron.BrowserWindow(options)
      const child = new electron.BrowserWindow({ parent, modal: true })
      child.on('closed', () => seen.push('child closed'))
      // Notes the bounds while the window still exists. The child's note must come after it.
      parent.on('close', () => seen.push(parent.getBounds()))
      await parent.loadURL(`${url}#/sized`)
    })
    const page = await app.waitForWindow('/sized')
    const place = () => page.evaluate(() => [screenX, innerWidth, innerHeight])
    type Method = 'setFullScreen' | 'setSize' | 'maximize' | 'minimize' | 'restore'
    // Makes the calls one after another in the main process without waiting in between, and
    // returns the window's x as that process knows it. Without calls it just reads x.
    const change = (...calls: [Method, ...args: unknown[]][]) =>
      inMain(
        page,
        ({ electron, event }, wanted) => {
          // The request is sent from the sized page, so its sender leads to that page's window and
          // not to the main one.
          const own = electron.BrowserWindow.fromWebContents(event.sender)
          for (const [method, ...args] of wanted) if (own) Reflect.apply(own[method], own, args)
          return own?.getBounds().x
        },
        calls,
      )

    await expect.poll(place).toEqual([1800, 720, 405])
    await change(['setFullScreen', true])
    await expect.poll(place).toEqual([0, 1920, 1080])
    await change(['setFullScreen', false])
    await expect.poll(place).toEqual([1800, 720, 405])

    await change(['setFullScreen', true])
    await expect.poll(() => change()).toBe(0)
    // These calls come faster than the window can follow. In the end full screen is off but the
    // window is still maximized, so x settles at 0 and not at 1800.
    await change(['setFullScreen', false], ['maximize'], ['setFullScreen', true])
    await change(['minimize'], ['restore'], ['setFullScreen', false])
    await change(['minimize'], ['setFullScreen', true], ['setFullScreen', false])
    await expect.poll(() => change()).toBe(0)
    await change(['setSize', 100, 152])
    // The width of 100 is raised to the minimum of 270, while the height of 152 is taken as asked.
    // The new size also ends the maximized state and brings x back to 1800.
    await expect.poll(place).toEqual([1800, 270, 152])
    await page.close()
    await expect.poll(seen).toEqual([{ x: 1800, y: 40, width: 270, height: 152 }, 'child closed'])
  })

  test('goes to full screen and back by F11', async () => {
    const { mainPage } = app
    // The first press fills the screen with 1920 pixels, and the second returns to the main
    // window's 800. This also leaves the window as it was for the next test.
    for (const width of [1920, 800]) {
      await mainPage.keyboard.press('F11')
      await expect.poll(() => mainPage.evaluate(() => innerWidth)).toBe(width)
    }
  })

  test('resizes a frameless window by the edge that the mouse drags, in its ratio', async () => {
    await run(async ({ electron, url, webPreferences }) => {
      const options = { x: 300, y: 200, width: 720, height: 405, frame: false, webPreferences }
      const window = new electron.BrowserWindow(options)
      window.setAspectRatio(16 / 9)
      await window.loadURL(`${url}#/frameless`)
    })
    const page = await app.waitForWindow('/frameless')
    const place = () => page.evaluate(() => [screenX, screenY, innerWidth, innerHeight])
    await expect.poll(place).toEqual([300, 200, 720, 405])
    const drag = async (fromX: number, fromY: number, toX: number, toY: number) => {
      await page.mouse.move(fromX, fromY)
      await page.mouse.down()
      await page.mouse.move(toX, toY)
      await page.mouse.up()
    }

    // Starts 2 pixels inside the right edge and moves 160 to the right: 720 becomes 880, and the
    // height follows as 880 × 9 / 16 = 495. The top left corner stays.
    await drag(718, 200, 878, 200)
    await expect.poll(place).toEqual([300, 200, 880, 495])
    // Starts in the top left corner, so the bottom right one stays. The width shrinks by 240 to
    // 640, which gives a height of 360. The left edge moves to 300 + 240 = 540, and the top to 200
    // + 495 − 360 = 335.
    await drag(2, 3, 242, 90)
    await expect.poll(place).toEqual([540, 335, 640, 360])
  })

  test('lets only pages without web security read other origins', async () => {
    const read = async (url: string) => {
      // The method and the extra header make the browser ask with a preflight, which the site
      // refuses. The redirect adds a second step that must be allowed too.
      const init = { method: 'PUT', headers: { 'x-token': '1' }, credentials: 'include' } as const
      const response = await fetch(
        `${url}/?location=${encodeURIComponent('/read?x-answer=42&status=499')}`,
        init,
      )
      return [response.status, response.headers.get('x-answer'), await response.text()]
    }
    expect(await app.mainPage.evaluate(read, siteUrl)).toEqual([499, '42', '<p>site</p>'])

    // This window gets no web preferences, so the usual rules apply and the same request has to
    // fail.
    await run(({ electron, url }) => new electron.BrowserWindow().loadURL(`${url}#/plain`))
    const plain = await app.waitForWindow('/plain')
    await expect(plain.evaluate(read, siteUrl)).rejects.toThrow('Failed to fetch')
  })

  test('applies header rules to requests, sockets and the cookies of answers', async () => {
    await run(({ electron }, url) => {
      const { webRequest } = electron.session.defaultSession
      // The rules cover paths that start with /ruled and all sockets to the site. They aren't
      // removed afterwards, so later tests must not rely on unchanged headers there.
      const urls = [`${url}/ruled*`, `${url.replace('http', 'ws')}/*`]
      webRequest.onBeforeSendHeaders({ urls }, ({ requestHeaders }, answer) => {
        answer({
          requestHeaders: {
            ...requestHeaders,
            Origin: 'https://site.example',
            referer: 'https://site.example/',
            Cookie: 'own=1',
            'Sec-Fetch-Site': 'same-site',
          },
        })
      })
      // An answer without cookies passes through as it is. The added attributes let the page's
      // browser store a cookie that comes from another site.
      webRequest.onHeadersReceived({ urls }, ({ responseHeaders = {} }, answer) => {
        const cookies = responseHeaders['set-cookie']?.map(
          (line) => `${line}; SameSite=None; Secure`,
        )
        answer({
          responseHeaders: { ...responseHeaders, ...(cookies && { 'set-cookie': cookies }) },
        })
      })
    }, siteUrl)
    await app.mainPage.evaluate(async (url) => {
      await fetch(`${url}/ruled?set-cookie=edge%3D1`, { credentials: 'include' })
      // No rule covers this path, so it shows the page's real origin, and the cookie it sends
      // proves that the changed answer of the first request was stored.
      await fetch(`${url}/free`, { credentials: 'include' })
      // The close event comes after the server has seen the handshake, so the headers are recorded
      // by the time this resolves.
      await new Promise((resolve) => new WebSocket(url).addEventListener('close', resolve))
    }, siteUrl)

    expect(requests.get('/ruled')).toMatchObject({
      origin: 'https://site.example',
      referer: 'https://site.example/',
      cookie: 'own=1',
    })
    expect(requests.get('/free')).toMatchObject({
      origin: new URL(app.mainPage.url()).origin,
      cookie: 'edge=1',
    })
    expect(requests.get('socket')?.origin).toBe('https://site.example')
  })

  test("sends and stores a partition's cookies at each step of a request from the main process", async () => {
    const redirect = await run(async ({ electron }, url) => {
      const session = electron.session.fromPartition('requests')
      // The first answer sets the cookie and redirects at once, so the cookie must be stored
      // before the second step is sent.
      await session.fetch(`${url}/?set-cookie=step%3D1&location=/followed`)
      // The target has a scheme that isn't fetched over the network. In manual mode the request
      // reports it and goes no further.
      const options = { url: `${url}/manual?location=own://done`, session, useSessionCookies: true }
      const request = electron.net.request({ ...options, redirect: 'manual' })
      const target = await new Promise((resolve) => {
        request.on('redirect', (_status, _method, next) => {
          request.abort()
          resolve(next)
        })
        request.end()
      })
      // Clearing comes after both requests that should carry the cookie. The request to /cleared
      // then has none.
      await session.clearStorageData()
      await session.fetch(`${url}/cleared`)
      return target
    }, siteUrl)
    expect(redirect).toBe('own://done')
    const cookies = ['/followed', '/manual', '/cleared'].map((path) => requests.get(path)?.cookie)
    expect(cookies).toEqual(['step=1', 'step=1', undefined])
  })

  test('shows a context menu that mouse and keyboard can use', async () => {
    const popup = () =>
      run(({ electron, main, seen }) => {
        // Each popup builds the menu anew with the box ticked, and the click sees the state after
        // the change. That is why "Always on &Top" is noted with false both times.
        const click = ({ label, checked }: Electron.MenuItem) => void seen.push([label, checked])
        electron.Menu.buildFromTemplate([
          { label: 'Always on &Top', type: 'checkbox', checked: true, click },
          { label: 'Off', enabled: false, click },
          { type: 'separator' },
          {
            label: 'R&&B',
            submenu: ['One', 'Two'].map((label) => ({ label, type: 'radio', click })),
          },
        ]).popup({ window: main })
      }).then(() => readContextMenu(app.mainPage))

    // A single ampersand marks the access key and isn't shown, while a double one stands for the
    // character itself. The separator isn't part of the list.
    expect(await popup()).toEqual(['✓ Always on Top', 'Off', 'R&B'])
    await chooseFromContextMenu(app.mainPage, 'R&B', 'One')
    // Escape chooses nothing, and "t" is the access key. End goes to the last item, where the
    // right arrow opens the submenu on "One" and the up arrow wraps round to "Two". End and Home
    // lead back to the first item.
    for (const keys of ['Escape', 't', 'End ArrowRight ArrowUp Enter', 'End Home Enter']) {
      await app.mainPage.mouse.move(700, 500)
      await popup()
      for (const key of keys.split(' ')) await app.mainPage.keyboard.press(key)
    }
    await expect.poll(seen).toEqual([
      ['One', true],
      ['Always on &Top', false],
      ['Two', true],
      ['Always on &Top', false],
    ])
  })

  test('answers a message box with the chosen button, and with "Cancel" when it is closed', async () => {
    const page = app.mainPage
    await page.evaluate(() => {
      document.title = 'Pressed:'
      // Writes each key that reaches the page into its title, which shows whether the box holds
      // the keyboard.
      addEventListener('keydown', ({ key }) => {
        document.title += key
      })
    })
    const options = {
      message: '<b>Sure?</b>',
      detail: 'a\n b',
      buttons: ['Yes', 'Later', 'Cancel'],
    }
    // The promise stays open until the box is answered, so the callers keep it and await it after
    // their choice.
    const ask = () =>
      run(({ electron, main }, box) => electron.dialog.showMessageBox(main, box), options)

    const chosen = ask()
    const dialog = await app.waitForDialog()
    expect(dialog).toMatchObject(options)
    // Like a button that is pressed before the box listens, this submits the form without an event.
    await dialog.page.evaluate(() => document.forms[0]?.submit())
    // Pressed while the box is open, so it must not arrive. The "b" after the answer does, which
    // leaves "Pressed:b".
    await page.keyboard.press('a')
    await dialog.choose('Later')
    expect((await chosen).response).toBe(1)
    await page.keyboard.press('b')
    expect(await page.title()).toBe('Pressed:b')

    const closed = ask()
    await (await app.waitForDialog()).page.close()
    // Closing counts as "Cancel", whose index among the buttons is 2.
    expect((await closed).response).toBe(2)
  })

  test('puts text and a resized picture of a page on the clipboard', async () => {
    await run(({ electron }) => electron.clipboard.writeText('box, box'))
    expect(await app.mainPage.evaluate(() => navigator.clipboard.readText())).toBe('box, box')

    await run(async ({ electron, main }) => {
      main.webContents.debugger.attach('1.3')
      const { data } = await main.webContents.debugger.sendCommand('Page.captureScreenshot', {
        format: 'jpeg',
      })
      main.webContents.debugger.detach()
      const picture = electron.nativeImage.createFromBuffer(Buffer.from(data, 'base64'))
      // Fetching the data URL is a short way to turn it into a blob of the type that the clipboard
      // item names.
      const resized = await fetch(picture.resize({ width: 400 }).toDataURL())
      const item = new electron.ClipboardItem({ 'image/png': await resized.blob() })
      await electron.clipboard.write([item])
    })
    const readSize = async () => {
      const [item] = await navigator.clipboard.read()
      const picture = item && (await createImageBitmap(await item.getType('image/png')))
      return [picture?.width, picture?.height]
    }
    // The main page is 800 pixels wide, so a width of 400 halves the picture and the height
    // follows to 300.
    expect(await app.mainPage.evaluate(readSize)).toEqual([400, 300])
  })

  test("reports a page's console and its crash, and revives it by a reload", async () => {
    const answer = await run(async ({ electron, url, seen, webPreferences }) => {
      const { webContents } = new electron.BrowserWindow({ webPreferences })
      webContents.on('console-message', ({ level, message }) => seen.push([level, message]))
      await webContents.loadURL(url)
      await webContents.executeJavaScript('console.warn("lap", 3)')
      // Listens before the crash is caused, so the event can't be missed.
      const gone = new Promise((resolve) => webContents.once('render-process-gone', resolve))
      webContents.debugger.attach()
      // The command goes to a page that dies from it, so its answer isn't awaited and a rejection
      // is swallowed.
      webContents.debugger.sendCommand('Page.crash').catch(() => {})
      await gone
      webContents.reload()
      // Has to wait for the reloaded page. The "object" shows that the preload script ran again,
      // and NaN that results aren't passed as JSON.
      return webContents.executeJavaScript('[typeof fixture, NaN]')
    })
    expect(answer).toEqual(['object', Number.NaN])
    expect(await seen()).toEqual([['warning', 'lap 3']])
  })

  test('hands the arguments of a second start to the first', async () => {
    await run(
      ({ electron, seen }) =>
        void electron.app.once('second-instance', (_event, argv) => seen.push(argv.at(-1))),
    )
    // The second process hands over its argument and ends with code 0, while the first one goes
    // on.
    expect(await app.startSecond(['own://link'])).toBe(0)
    await expect.poll(seen).toEqual(['own://link'])
  })
})

test('lasting cookies outlive a relaunch and a kill, after which no process is left', async () => {
  const app = await startApp({ buildDir: build.buildDir })
  onTestFinished(() => app.stop())
  const readCookies = () =>
    inMain(app.mainPage, async ({ electron }) => {
      // A name with "persist:" is a partition kept on disk, and "forgotten" lives in memory, so
      // the last list must be empty after a new start.
      const read = (partition: string) =>
        electron.session.fromPartition(partition).cookies.get({ domain: 'site.example' })
      const lists = await Promise.all(['', 'persist:kept', 'forgotten'].map(read))
      return lists.map((cookies) => cookies.map(({ name, domain }) => `${name} ${domain}`))
    })
  await inMain(app.mainPage, async ({ electron }) => {
    const url = 'https://www.site.example'
    // Electron counts expiry in seconds, hence the division. The cookie lasts for one more hour.
    const expirationDate = Date.now() / 1000 + 3600
    for (const partition of ['', 'persist:kept', 'forgotten']) {
      const { cookies } = electron.session.fromPartition(partition)
      await cookies.set({
        url,
        name: 'lasting',
        value: '1',
        domain: 'site.example',
        expirationDate,
      })
      await cookies.set({ url, name: 'removed', value: '1', expirationDate })
      // Has no expiry date, so it belongs to the session and must be gone after the relaunch, like
      // the one that is removed below.
      await cookies.set({ url, name: 'passing', value: '1' })
      await cookies.remove(url, 'removed')
    }
  })
  const lasting = [['lasting .site.example'], ['lasting .site.example'], []]

  // The call to relaunch just arranges the new start, and exit is what ends the running process.
  // The helper then follows the application into its new process.
  await app.followRelaunch(() =>
    inMain(app.mainPage, ({ electron }) => {
      electron.app.relaunch()
      electron.app.exit()
    }),
  )
  expect(await readCookies()).toEqual(lasting)

  const pid = await inMain(app.mainPage, ({ electron, folder }) => {
    // Gives the application a child process that also has to end when the main process is killed.
    electron.utilityProcess.fork(`${folder}/echo.js`)
    return process.pid
  })
  // This signal can't be handled, so the application has no chance to save or clean up. The
  // cookies must have been on disk before.
  process.kill(pid, 'SIGKILL')
  // Chromium's processes and the utility process hold the output open for as long as they live.
  await app.ended
  await app.restart()
  expect(await readCookies()).toEqual(lasting)

  await app.mainPage.close()
  expect(await app.ended).toBe(0)
})

test("a start with other switches doesn't keep the Chromium of the last run's, and quits after its error box", async () => {
  const args = ['--user-agent=first']
  const app = await startApp({ buildDir: build.buildDir, args })
  onTestFinished(() => app.stop())
  // Changes the array that startApp was given, so the restart uses the new switch only as long as
  // the helper keeps that same array.
  args[0] = '--user-agent=second'
  await app.restart()
  expect(await app.mainPage.evaluate(() => navigator.userAgent)).toBe('second')

  await inMain(app.mainPage, ({ electron }) => {
    electron.dialog.showErrorBox('Retired', 'This version has ended.')
    // Quitting is asked for while the error box still waits. The process may end only after "OK",
    // and then with code 0.
    electron.app.quit()
  })
  await (await app.waitForDialog()).choose('OK')
  expect(await app.ended).toBe(0)
})

test('an application ends when the script that started it is killed', async () => {
  const userDataDir = join(build.buildDir, 'user-data')
  const options = { buildDir: build.buildDir, userDataDir, args: ['--headless', '--no-sandbox'] }
  // Becomes the source of a separate Node process, so the options are written into it as JSON. The
  // import path resolves from the project root, where the process starts.
  const script = `(await import('./scripts/launch.ts')).launchApp(${JSON.stringify(options)})`
  const starter = spawn(process.execPath, ['-e', script], { cwd: projectRoot, stdio: 'ignore' })
  onTestFinished(() => void starter.kill())
  // The profile is in use for as long as its Chromium runs, so it shows the state of a process
  // that the test has no handle on.
  const isProfileHeld = () => isProfileInUse(join(userDataDir, 'shell/profile'))

  await waitFor('its Chromium', isProfileHeld)
  // The starter gets no chance to stop its application, which has to notice the loss and end by
  // itself.
  starter.kill('SIGKILL')
  await waitFor('its end', () => !isProfileHeld())
})
