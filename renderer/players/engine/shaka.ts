// The build with the control overlay. It is large: only the players' own code may import it.
export { default as shaka } from 'shaka-player/dist/shaka-player.ui-es2021.js'
