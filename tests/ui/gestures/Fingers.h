#pragma once

#include "engine/device/Screen.h"
#include "engine/input/InputFeed.h"
#include "tests/frame/Witness.h"

#include <sstream>
#include <string>

// Fingers on a screen of 100 pixels a centimetre, with ten frames a second. Each word of the text for Do is a frame:
//
//     "d1:20:30 m1:25:30+d2:0:0 . u1 c2"      1 lands, 1 moves while 2 lands, nothing, 1 lifts, 2 is canceled by the system
class Fingers {
public:
    Fingers() { Screen::SetDpi(254); }

    void Do(const std::string& frames) {
        std::istringstream words(frames);
        for (std::string word; words >> word; Loop.Run()) {
            std::istringstream steps(word);
            for (std::string step; std::getline(steps, step, '+');)
                Step(step);
        }
    }

    FrameLoop Loop{0.1};

private:
    static void Step(const std::string& step) {
        std::istringstream text(step);
        char what = 0, colon = 0;
        int finger = 0;
        Vector2 place;
        text >> what >> finger >> colon >> place.x >> colon >> place.y;
        if (what == 'd')
            InputFeed::FingerDown(finger, place);
        else if (what == 'm')
            InputFeed::FingerMove(finger, place);
        else if (what == 'u')
            InputFeed::FingerUp(finger);
        else if (what == 'c')
            InputFeed::FingerCancel(finger);
    }
};
