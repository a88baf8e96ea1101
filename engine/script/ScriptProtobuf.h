#pragma once

struct lua_State;

// Opens the module with which scripts turn tables into protocol-buffer messages and back:
//
//     pb.load(bytes)                 adds a schema as the protobuf compiler writes it (a FileDescriptorSet). Returns false and the
//                                    reason when that fails. Skips .proto files whose names are already loaded: before
//                                    loading changed ones, call pb.clear
//     pb.encode("Game.Hero", table)  returns the message's bytes
//     pb.decode("Game.Hero", bytes)  returns a table. Fields that were not sent have their defaults there, except messages
//                                    and members of a oneof, which are nil
//     pb.enum("Game.Kind", name)     returns the number of an enumeration's member, or the name of a number
//     pb.types()                     returns the names of all message types
//     pb.clear()                     forgets all schemas
//
// pb.encode also takes 64-bit integers as texts, since the scripts' own numbers are only exact up to 2^53.
int OpenProtobuf(lua_State* state);
