/*
 * Lets a subscriber read, extend and shorten a personal list of videos. The lists live in a map in
 * memory, one set per subscriber id, shared by the routes registered in the same call. The sets
 * hold the catalogue's own video objects, so adding twice keeps one entry and deleting finds it by
 * identity.
 */
import express, { type Request, type Router } from 'express'
import type { Tokens } from '../accounts/tokens.ts'
import { JSON_TYPE, requireFields, requireHeaders } from '../frame/checks.ts'
import { DEVICE_INFO, requireAccount, requireVideo, success } from './answers.ts'
import type { Catalogue, Video } from './catalogue.ts'
import { toVideoItem } from './items.ts'

/** Each subscriber's list lasts as long as the weekend runs. */
export function serveMyList(routes: Router, tokens: Tokens, catalogue: Catalogue): void {
  const lists = new Map<string, Set<Video>>()

  function requireList(request: Request): Set<Video> {
    const { subscriberId } = requireAccount(request, tokens, 'entitlement')
    const list = lists.get(subscriberId) ?? new Set()
    lists.set(subscriberId, list)
    return list
  }

  routes.get(
    '/2.0/R/ENG/:format/ALL/CONTENT/USERSELECTIONS/MYLIST/:entitlement/:groupId',
    (request, response) => {
      const list = requireList(request)
      requireHeaders(request, DEVICE_INFO)
      requireFields(request.query, { maxResults: /^\d+$/ })
      // A set keeps the order of insertion, so reversing it puts the latest addition first. Adding
      // a video again doesn't move it. `total` still counts the whole list when `maxResults` cuts
      // it short.
      const newest = [...list].reverse().slice(0, Number(request.query.maxResults))
      response.json(success({ total: list.size, containers: newest.map(toVideoItem) }))
    },
  )

  // Pairs each HTTP method with the method of `Set` that carries it out.
  for (const [method, change] of [
    ['put', 'add'],
    ['delete', 'delete'],
  ] as const) {
    routes[method](
      '/1.0/R/ENG/:format/ALL/USERS/LISTS/MYLIST',
      express.json(),
      (request, response) => {
        const list = requireList(request)
        requireHeaders(request, { 'content-type': JSON_TYPE })
        // A missing body or an unknown id is refused with 404 before the list changes. Deleting a
        // video that isn't on the list succeeds.
        list[change](requireVideo(catalogue, request.body?.contentId))
        response.json(success({}))
      },
    )
  }
}
