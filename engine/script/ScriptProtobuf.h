#pragma once

struct lua_State;

// Opens the module with which scripts turn tables into protocol-buffer messages and back:
//
//     pb.load(bytes)                 a schema as the compiler writes it (a set of file descriptions)
//     pb.encode("Game.Hero", table)  the message's bytes
//     pb.decode("Game.Hero", bytes)  a table, in which fields that were not sent have their defaults
//     pb.enum("Game.Kind", name)     the number of an enumeration's member, or the name of a number
//     pb.types(), pb.clear()
//
// Whole 64-bit numbers may be given as texts, since the scripts' own numbers end at 2^53.
int OpenProtobuf(lua_State* state);
