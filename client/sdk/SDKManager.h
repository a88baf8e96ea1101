#pragma once

// The game's side of the platform's publisher service.
class SDKManager {
public:
    // Where the player got the game; 0 until the service has told.
    static int ChannelId() { return 0; }
};
