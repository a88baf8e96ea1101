#pragma once

#include "engine/object/Behaviour.h"
#include "engine/object/Class.h"
#include "engine/script/ScriptLoader.h"
#include "engine/script/ScriptState.h"

#include <memory>
#include <string>
#include <vector>

// Runs the game's scripts, from the first frame to the last: whatever scenes come and go, its object stays. In the first
// scene's file:
//
//     Object "Scripts" {GameScripts {Packs = {"Android/Android"}, Start = {"Main"}}}
class GameScripts final : public Behaviour {
public:
    void OnCreated() override;
    void OnStarted() override;
    void OnDestroyed() override;

private:
    static const Class<GameScripts> s_Class;

    // Scripts are the files below "lua" in all open packs.
    class Loader final : public ScriptLoader {
        std::optional<std::string> ReadFile(const std::string& name) override;
    };

    std::vector<std::string> m_Packs;  // opened before, by path below the packaged folder; the manifest with all it lists
    std::vector<std::string> m_Start;  // files to run, in this order

    Loader m_Loader;
    std::unique_ptr<ScriptState> m_State;
};
