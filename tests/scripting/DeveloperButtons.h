#pragma once

#include "engine/device/Screen.h"
#include "engine/input/InputFeed.h"
#include "tests/assets/packs/GameWithPacks.h"

// Presses the three buttons that the components AdventureSceneTest and DialogueSceneTest show to developers. The tests' Lua functions note
// their calls in the global text `heard`. Each press returns this text, and empties it.
class DeveloperButtons : public GameWithPacks {
protected:
    explicit DeveloperButtons(const std::map<std::string, std::string>& files) : GameWithPacks(files) { Run("heard = ''"); }

    std::string Heard() { return Run("local now = heard heard = '' return now"); }
    std::string Show() { return Tap(200, 100); }
    std::string Previous() { return Tap(200, 200); }
    std::string Next() { return Tap(400, 200); }

private:
    // In pixels from the top left of the screen.
    std::string Tap(float x, float y) {
        InputFeed::FingerDown(1, {x, static_cast<float>(Screen::Height()) - y});
        Loop.Run();
        InputFeed::FingerUp(1);
        Loop.Run(2);
        return Heard();
    }
};
