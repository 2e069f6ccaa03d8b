/*
 * Defines the root types and scalars that the other schema parts build on. Those parts write
 * `extend type Query` or `extend type Mutation`, so both types have to be declared here. The
 * resolvers read the values afresh from Electron and the process on each request and keep no
 * state.
 */
import { app } from 'electron'
import { GraphQLError, GraphQLScalarType, Kind } from 'graphql'

export const typeDefs = /* GraphQL */ `
  scalar JSONObject
  scalar BigInt

  "The computer that Ravelton runs on"
  type SystemInfo {
    "The operating system: win32, darwin or linux"
    platform: String!
    "The processor architecture: x64, arm64, ..."
    arch: String!
  }

  "What other programs can read"
  type Query {
    "The application's version"
    version: String!
    "The operating system and processor architecture"
    systemInfo: SystemInfo!
  }

  "What other programs can change"
  type Mutation {
    "The application's version; changes nothing"
    version: String!
  }
`

const version = () => app.getVersion()

/**
 * JSONObject is given no functions of its own, so graphql passes its values through unchanged.
 */
export const resolvers = {
  JSONObject: new GraphQLScalarType({
    name: 'JSONObject',
    description: 'Object with arbitrary, untyped data',
  }),
  BigInt: new GraphQLScalarType({
    name: 'BigInt',
    description: 'Integer represented as a base-10 string',
    serialize: String,
    // Variables arrive here: "42" and 42 both become the number 42.
    parseValue: (value) => Number.parseInt(String(value), 10),
    parseLiteral(node) {
      // Literals in the query text must be quoted: "42" gives 42, while a bare 42 is refused
      // below.
      if (node.kind === Kind.STRING) return Number.parseInt(node.value, 10)
      throw new GraphQLError('BigInt cannot represent non-string value')
    },
  }),
  Query: { version, systemInfo: () => ({ platform: process.platform, arch: process.arch }) },
  Mutation: { version },
}
