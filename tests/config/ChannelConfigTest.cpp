#include "client/config/ChannelConfig.h"

#include "engine/pack/Resources.h"
#include "tests/pack/PackedContent.h"

#include <gtest/gtest.h>

TEST(ChannelConfig, IsWrittenAsContent) {
    const PackedContent content({{"resources/ChannelConfig.lua", R"(return ChannelConfig {channels = {
        {channelID = 12, reviewUpdateBgAtals = "bg", reviewUpdateBgSprite = "review"}, {channelID = -1}}})"}});
    Resources::Open(content.Out());
    const auto* const config = Resources::Load<ChannelConfig>("ChannelConfig");
    ASSERT_TRUE(config) << content.Messages;
    ASSERT_EQ(config->channels.size(), 2u);
    EXPECT_EQ(config->channels[0].ToString(), "[ID]:12[reviewUpdateBgAtals]:bg[reviewUpdateBgSprite]:review");
    EXPECT_EQ(config->channels[1].ToString(), "[ID]:-1[reviewUpdateBgAtals]:[reviewUpdateBgSprite]:");
}
