import { ApolloServer } from '@apollo/server'
import {
  ApolloServerPluginCacheControlDisabled,
  ApolloServerPluginLandingPageDisabled,
  ApolloServerPluginSchemaReportingDisabled,
  ApolloServerPluginUsageReportingDisabled,
} from '@apollo/server/plugin/disabled'
import { expressMiddleware } from '@as-integrations/express5'
import type { RequestHandler } from 'express'
import * as base from './base.ts'
import * as f1LiveTiming from './f1LiveTiming.ts'
import * as fiawecLiveTiming from './fiawecLiveTiming.ts'
import * as playerResolvers from './playerResolvers.ts'
import * as playerSchema from './playerSchema.ts'
import { findExcess } from './requestLimits.ts'
import * as subscriptions from './subscriptions.ts'

const SCHEMA_PARTS = [
  base,
  { ...playerSchema, ...playerResolvers },
  f1LiveTiming,
  fiawecLiveTiming,
  subscriptions,
]

export async function createGraphQLHandler(): Promise<RequestHandler> {
  const execute = expressMiddleware(await createServer())
  return (request, response, next) => {
    const message = findExcess(request.method === 'POST' ? request.body : request.query)
    if (!message) return execute(request, response, next)
    response.status(400).json({ errors: [{ message, extensions: { code: 'BAD_REQUEST' } }] })
  }
}

async function createServer(): Promise<ApolloServer> {
  const server = new ApolloServer({
    typeDefs: SCHEMA_PARTS.map((part) => part.typeDefs),
    resolvers: SCHEMA_PARTS.map((part) => part.resolvers),
    introspection: true,
    allowBatchedHttpRequests: true,
    includeStacktraceInErrorResponses: false,
    stopOnTerminationSignals: false,
    // A query that is named only by its hash would get past the request limits.
    persistedQueries: false,
    plugins: [
      // The package's landing page would run scripts from outside on the application's own origin.
      ApolloServerPluginLandingPageDisabled(),
      ApolloServerPluginCacheControlDisabled(),
      // These two would switch themselves on by environment variables meant for another program.
      ApolloServerPluginSchemaReportingDisabled(),
      ApolloServerPluginUsageReportingDisabled(),
    ],
  })
  await server.start()
  return server
}
