#pragma once

#include <cstddef>
#include <functional>
#include <string>
#include <vector>

// Input from a file, which `omni --input FILE` replays instead of a player's or beside it: one JSON object a line, each with the number of
// its frame. Positions are pixels from the bottom left of the screen.
//
//     {"frame": 60, "touch": 0, "down": [667, 375]}      also "move" and "up"; with "up": true the finger lifts where it is
//     {"frame": 61, "touch": 0, "cancel": true}          the system takes the finger away: no click
//     {"frame": 62, "touch": 0, "down": [10, 20], "up": true}             a tap, quicker than a frame
//     {"frame": 70, "mouse": "left", "down": [10, 20]}   also "right" and "middle"; "move" also without a button held
//     {"frame": 71, "wheel": [0, -1]}
//     {"frame": 80, "key": "Escape"}                     pressed and released; with "down": true or "up": true only that
//     {"frame": 81, "key": "A", "with": ["Control"]}
//     {"frame": 82, "text": "hello"}                     typed; also "composition", for text that the input method still composes
//     {"frame": 83, "command": "SelectAll"}              chosen in the system's menu
//     {"frame": 90, "axes": {"Horizontal": 0.5}}         until they are set again
//     {"frame": 91, "acceleration": [0, -1, 0]}
//     {"frame": 92, "dpi": 440}
//     {"frame": 93, "pause": 601}                        the player was away for so many seconds, and is back
class InputTrace {
public:
    // Throws std::runtime_error: with file and line for a line that can't be used, and also when the file can't be read.
    static InputTrace Read(const std::string& file);

    // Passes on all input up to this frame that wasn't passed on yet.
    void Play(int frame);

private:
    struct Step {
        int Frame;
        std::function<void()> Happen;
    };
    std::vector<Step> m_Steps;
    std::size_t m_Next = 0;
};
