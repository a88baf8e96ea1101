#pragma once

#include "engine/object/Asset.h"

#include <string>
#include <vector>

// Channels with a look of their own while a store's reviewers see the build. Nothing reads this asset: the update screen takes its
// picture from PkgCustomCfg.
class ChannelConfig final : public Asset {
public:
    struct SpecialChannel {
        int channelID = 0;
        std::string reviewUpdateBgAtals;   // the atlas with the background of the update screen
        std::string reviewUpdateBgSprite;  // the name of the background in that atlas

        std::string ToString() const;

    private:
        static const Class<SpecialChannel> s_Class;
    };

    std::vector<SpecialChannel> channels;

private:
    static const Class<ChannelConfig> s_Class;
};
