#pragma once

#include <string>
#include <vector>

class ConfigRow;

// How a sound of the game's sound table is played.
class AudioConfig {
public:
    // One of a sound's clips. Each time, one of them is played by chance.
    struct ClipUnit {
        std::string ClipPath;  // for music, also the name of the clip's pack
        float Volume = 0;
        int PlayTimes = 0;     // 0 or less: until it is stopped
    };
    // How a sound softens the music.
    struct VolumeCtrl {
        float VolumeRate = 0.5f;  // the part of its volume that the music keeps; from 1 on, it isn't changed
        float CtrlTime = 0;       // seconds from the sound's start until the music gets louder again
    };

    int Priority = 0;
    std::vector<ClipUnit> ClipList;
    float FadeinTime = 0, FadeoutTime = 0;  // seconds in which this music gets louder or softer, except at its start
    VolumeCtrl BgmCtrl;

    // Reads a row of the sound table. Returns true, or throws when a cell of the row is damaged or the list of clips is missing.
    bool ParseConfig(const ConfigRow& row);
    // Returns one of the clips by chance; null when there are none.
    const ClipUnit* GetPlayInfo() const;
};
