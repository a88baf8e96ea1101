/*
 * Describes a list of channel entries, each with an atlas and a sprite name, as a storable asset,
 * and can write one entry as text.
 */
#include "client/config/ChannelConfig.h"

#include "engine/base/Format.h"
#include "engine/object/Class.h"

std::string ChannelConfig::SpecialChannel::ToString() const {
    // Channel 7 with "a" and "b" gives "[ID]:7[reviewUpdateBgAtals]:a[reviewUpdateBgSprite]:b".
    return Format("[ID]:{0}[reviewUpdateBgAtals]:{1}[reviewUpdateBgSprite]:{2}", channelID, reviewUpdateBgAtals, reviewUpdateBgSprite);
}

const Class<ChannelConfig::SpecialChannel> ChannelConfig::SpecialChannel::s_Class(
    "ChannelConfig.SpecialChannel", [](Builder<SpecialChannel>& c) {
        c.Saved("channelID", &SpecialChannel::channelID);
        c.Saved("reviewUpdateBgAtals", &SpecialChannel::reviewUpdateBgAtals);
        c.Saved("reviewUpdateBgSprite", &SpecialChannel::reviewUpdateBgSprite);
    });

const Class<ChannelConfig> ChannelConfig::s_Class("ChannelConfig", [](Builder<ChannelConfig>& c) {
    c.Base<Asset>();
    c.Saved("channels", &ChannelConfig::channels);
});
