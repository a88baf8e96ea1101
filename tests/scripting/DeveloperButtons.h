#pragma once

#include "engine/device/Screen.h"
#include "engine/input/InputFeed.h"
#include "tests/assets/packs/GameWithPacks.h"

// Presses the three buttons that scenes for developers have. Scripts add what they are told to the text `heard`, which each press returns.
class DeveloperButtons : public GameWithPacks {
protected:
    explicit DeveloperButtons(const std::map<std::string, std::string>& files) : GameWithPacks(files) { Run("heard = ''"); }

    std::string Heard() { return Run("local now = heard heard = '' return now"); }
    std::string Show() { return Tap(200, 100); }
    std::string Previous() { return Tap(200, 200); }
    std::string Next() { return Tap(400, 200); }

private:
    // From the top left.
    std::string Tap(float x, float y) {
        InputFeed::FingerDown(1, {x, static_cast<float>(Screen::Height()) - y});
        Loop.Run();
        InputFeed::FingerUp(1);
        Loop.Run(2);
        return Heard();
    }
};
