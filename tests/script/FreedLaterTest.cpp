#include "engine/app/MainLoop.h"
#include "engine/script/Bind.h"
#include "engine/script/Callback.h"
#include "tests/frame/Witness.h"
#include "tests/script/ScriptFixture.h"

#include <memory>
#include <string>
#include <vector>

#if !__has_feature(address_sanitizer)  // it would report the uses after free that these tests make on purpose

namespace {

struct alignas(64) Wide {
    int Number = 7;
};

}  // namespace

TEST_F(ScriptFixture, NativeCodeStillSeesWhatAScriptHasFreed) {
    const std::string text(1000, 'o');
    for (int frame = 0; frame < 3; ++frame) {
        auto* const record = new std::string(text);  // as in the middle of a native function that calls scripts
        auto* const wide = new Wide[3];
        EXPECT_EQ(reinterpret_cast<std::uintptr_t>(wide) % 64, 0u);
        State->Globals().Set("free", Callback<void()>([=] {
                                 delete record;
                                 delete[] wide;
                             }));
        State->Globals().Set("make", Callback<void()>([] { EXPECT_EQ(std::string(1000, 'n').size(), 1000u); }));
        EXPECT_EQ(Run("free() for i = 1, 9 do make() end"), "");
        EXPECT_EQ(*record, text);
        EXPECT_EQ(wide[2].Number, 7);
        delete record;  // a second time, as happens when a shared pointer is copied after its destruction
        MainLoop::RunFrame();
    }
}

TEST_F(ScriptFixture, NativeCodeStillSeesWhatContentHasFreedWithoutAnyScript) {
    const std::string text(1000, 'o');
    auto* const record = new std::string(text);
    Witness* const hidden = Witness::Create("Page");
    hidden->Do("is disabled", [record] { delete record; });
    Bind::CallByName(hidden->GetSceneObject(), "SetActive", false);  // as a button's stored listener
    EXPECT_EQ(std::string(1000, 'n').size(), 1000u);
    EXPECT_EQ(*record, text);
}

TEST_F(ScriptFixture, WhatAScriptHasFreedTakesNothingFromItsNeighbours) {
    delete[] new char[4 << 20];  // from now on, malloc places large blocks side by side
    const std::string text(300'001, 'o');
    std::vector<std::unique_ptr<std::string>> records;
    for (int i = 0; i < 64; ++i)
        records.push_back(std::make_unique<std::string>(text));
    State->Globals().Set("free", Callback<void()>([&] {
                             for (std::size_t i = 0; i < records.size(); i += 2)
                                 records[i].reset();
                         }));
    EXPECT_EQ(Run("free()"), "");
    for (std::size_t i = 1; i < records.size(); i += 2)
        EXPECT_TRUE(*records[i] == text);
}

#endif
