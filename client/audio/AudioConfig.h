#pragma once

#include <string>
#include <vector>

class ConfigRow;

// How a sound of the game's sound table is played.
class AudioConfig {
public:
    // One of the clips that may be heard.
    struct ClipUnit {
        std::string ClipPath;  // of music also the name of its pack
        float Volume = 0;
        int PlayTimes = 0;     // 0 or less: until it is stopped
    };
    // What a sound does to the music meanwhile.
    struct VolumeCtrl {
        float VolumeRate = 0.5f;  // of its normal volume; from 1 on it stays as it is
        float CtrlTime = 0;       // seconds from the sound's start
    };

    int Priority = 0;
    std::vector<ClipUnit> ClipList;
    float FadeinTime = 0, FadeoutTime = 0;  // seconds in which this music gets louder or softer
    VolumeCtrl BgmCtrl;

    // Throws when the row's clips are not as they should be.
    bool ParseConfig(const ConfigRow& row);
    // Returns one of the clips by chance; null when there are none.
    const ClipUnit* GetPlayInfo() const;
};
