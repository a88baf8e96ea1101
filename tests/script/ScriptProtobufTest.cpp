/*
 * Checks how Lua tables pass through pb.encode and pb.decode, which bytes they become, and which
 * errors bad input gives. The fixture has protoc compile a schema and loads the binary result
 * through the Lua global `schema`. The last test replaces the state, so it has to open and load
 * everything anew.
 */
#include "engine/base/Files.h"
#include "tests/script/ScriptFixture.h"

#include <cstdlib>
#include <filesystem>
#include <unistd.h>

namespace {

// Returns the schema that protoc, the compiler of protobuf, makes of this text.
std::string Compile(const std::string& text) {
    // The process id gives test programs that run at the same time a folder each.
    const std::string folder = std::filesystem::temp_directory_path() / ("schema" + std::to_string(::getpid()));
    Files::MakeFolder(folder);
    Files::Write(folder + "/game.proto", text);
    EXPECT_EQ(std::system(("cd " + folder + " && protoc --descriptor_set_out=game.pb game.proto").c_str()), 0);
    const std::string schema = Files::ReadBytes(folder + "/game.pb");
    Files::DeleteFolder(folder);
    return schema;
}

}  // namespace

class ScriptProtobuf : public ScriptFixture {
protected:
    ScriptProtobuf() {
        State->Globals().Set("schema", Compile(R"(
            syntax = "proto2";
            package Game;
            enum Kind { Fire = 0; Water = 5; }
            message Skill { optional string name = 1; optional float power = 2; }
            message Hero {
                optional int32 id = 1;
                optional uint64 owner = 2;
                optional string name = 3;
                optional bytes mark = 4;
                optional bool awake = 5;
                optional Kind kind = 6;
                optional Skill best = 7;
                repeated Skill skills = 8;
                repeated int32 scores = 9;
                map<string, int32> bag = 10;
                optional int32 level = 11 [default = 1];
                optional Hero friend = 12;
            })"));
        // The parentheses around gsub drop its second result, the number of replacements.
        State->DoString(
            "pb = require 'pb' assert(pb.load(schema)) assert(pb.load(schema)) assert(require 'protobuf.c'.encode) "
            "function hex(s) return (s:gsub('.', function(c) return ('%02x'):format(c:byte()) end)) end");
    }
};

TEST_F(ScriptProtobuf, MessagesComeBackAsTheyWent) {
    // Lua's numbers can't hold 2^64 - 1, so `owner` goes in as text. The zero byte in `mark` must
    // not end it: its length stays 3. `kind` goes in by name and comes out as a number, and
    // `unknown`, which the schema lacks, is ignored.
    EXPECT_EQ(Run("hero = pb.decode('Game.Hero', pb.encode('Game.Hero', {id = -7, owner = '18446744073709551615', name = "
                  "'火', mark = 'a\\0b', "
                  "awake = true, kind = 'Water', best = {name = 'x', power = 0.5}, skills = {{name = 'a'}, {name = 'b'}}, "
                  "scores = {3, 1, 2}, bag = {apple = 4}, unknown = 5})) "
                  "return table.concat({hero.id, hero.name, #hero.mark, tostring(hero.awake), hero.kind, hero.best.power, "
                  "#hero.skills, hero.skills[2].name, hero.scores[1], hero.bag.apple}, ' ')"),
              "-7 火 3 true 5 0.5 2 b 3 4");
    EXPECT_EQ(Run("return hero.owner == 2 ^ 64"), "True");  // Lua's numbers are exact up to 2^53
}

TEST_F(ScriptProtobuf, WhatEqualsItsDefaultIsNotSent) {
    // Each key is 8 times the field's number plus its wire type, which is 2 for what has a length:
    // `mark` gives 8 * 4 + 2 = 0x22, then the length 0. `level` = 0 is sent since its default is
    // 1. A negative int32 is extended to 64 bits, which takes ten bytes.
    const std::pair<const char*, const char*> cases[] = {
        {"{}", ""},
        {"{id = 0, name = '', awake = false, kind = 0, level = 1, skills = {}}", ""},
        {"{mark = ''}", "2200"},  // a field of type bytes is sent whenever it is set, even if it is empty
        {"{level = 0}", "5800"},
        {"{id = -1}", "08ffffffffffffffffff01"},
        {"{scores = {1, 0}}", "48014800"},  // not packed
        {"{best = {}}", "3a00"},
    };
    for (const auto& [table, bytes] : cases)
        EXPECT_EQ(Run(std::string("return hex(pb.encode('Game.Hero', ") + table + "))"), bytes) << table;
    // Decoding no bytes fills in the defaults, such as 1 for `level`, but leaves a message that
    // isn't set nil.
    EXPECT_EQ(Run("local h = pb.decode('Game.Hero', '') return h.id .. h.name .. tostring(h.awake) .. h.level .. "
                  "#h.skills .. tostring(h.best)"),
              "0false10nil");
}

TEST_F(ScriptProtobuf, FaultsAreErrors) {
    // pb.load reports a failure in its second result, hence `select`. The others raise errors,
    // whose text Run returns.
    const std::pair<const char*, const char*> cases[] = {
        {"pb.encode('Game.No', {})", "no loaded schema has the message type Game.No"},
        {"pb.encode('Game.Hero', {id = 'x'})", "Game.Hero.id must be a whole number in range, not a string"},
        {"pb.encode('Game.Hero', {id = 2 ^ 40})", "Game.Hero.id must be a whole number in range, not 1099511627776"},
        {"pb.encode('Game.Hero', {kind = 'Air'})", "Game.Kind has no member Air"},
        {"pb.encode('Game.Hero', {best = 5})", "Game.Hero.best must be a table, not 5"},
        {"pb.decode('Game.Hero', '\\255')", "these bytes are no Game.Hero"},
        {"pb.decode('Game.Hero')", "a message's bytes must be a string, not nil"},
        {"select(2, pb.load('nonsense'))", "these bytes are no schema"},
        {"select(2, pb.load('\\10\\8\\10\\1a\\66\\3\\186\\62\\0'))", "a has options that are not compiled"},
        {"select(2, pb.load('\\10\\133\\128\\192\\1\\10\\128\\128\\192\\1' .. ('x'):rep(3 * 2^20)))", "the schemas are too large"},
    };
    for (const auto& [call, text] : cases)
        EXPECT_EQ(Run(std::string("return ") + call), text) << call;
    EXPECT_EQ(Run("local hero = {} hero.friend = hero return pb.encode('Game.Hero', hero)"), "Game.Hero.friend is nested too deeply");
    EXPECT_EQ(Run("return pb.enum('Game.Kind', 'Water') .. pb.enum('.Game.Kind', 5)"), "5Water");
    // Reading a field calls __index, which clears the schemas in the middle of encoding. It must
    // still finish: `id` = 5 becomes the two bytes 08 05.
    EXPECT_EQ(Run("local hero = setmetatable({}, {__index = function(_, key) pb.clear() return key == 'id' and 5 or nil end}) "
                  "return #pb.encode('Game.Hero', hero)"),
              "2");
}

TEST_F(ScriptProtobuf, ANewStateLoadsWhatAnUpdateHasChanged) {
    // Without this line, the new state would be created while the old one still exists. If the
    // fixture's schema were still in use, where field 1 is `id`, `strength` would be ignored as
    // unknown and the result would be empty.
    State = nullptr;
    State = std::make_unique<ScriptState>();
    State->OpenModule("pb");
    State->Globals().Set("schema", Compile("syntax = 'proto2'; package Game; message Hero { optional int32 strength = 1; }"));
    EXPECT_EQ(Run("local pb = require 'pb' assert(pb.load(schema)) "
                  "return pb.decode('Game.Hero', pb.encode('Game.Hero', {strength = 5})).strength"),
              "5");
}
