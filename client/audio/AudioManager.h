#pragma once

#include "client/framework/Manager.h"

class AudioSource;

enum class SoundType : int { BGM = 0, SE = 1, Skill = 2 };

// Plays the sounds of the game's sound table.
class AudioManager : public Manager {
public:
    // What plays it; none before there is a table.
    AudioSource* Play(SoundType type, int id) { return nullptr; }
};
