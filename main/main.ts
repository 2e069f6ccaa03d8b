import { app } from 'electron'

app.setName('Ravelton')
