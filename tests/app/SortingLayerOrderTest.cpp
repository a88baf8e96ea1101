#include "engine/app/Options.h"
#include "engine/app/Program.h"
#include "engine/draw/SortingLayers.h"
#include "tests/pack/PackedContent.h"

#include <gmock/gmock.h>

using testing::ElementsAre;

// The order is read before the first scene. A layer that isn't in the order, such as "New", is added at the top when it is first used.
TEST(SortingLayerOrder, HoldsFromTheFirstSceneOn) {
    const PackedContent content({
        {"resources/SortingLayers.lua", "return SortingLayerOrder {Names = {'Sky', 'Default', 'Panels', 'Messages'}}"},
        {"resources/First.lua",
         "return {Object 'Message' {Canvas {SortingLayerName = 'Messages'}}, Object 'New' {Canvas {SortingLayerName = 'New'}}}"},
    });
    Options options;
    options.Content = content.Out();
    options.Data = content.Folder + "/data";
    options.Headless = true;
    options.FrameTime = 0.05;
    options.Frames = 3;
    EXPECT_EQ(Program::Run(options, "First"), 0) << content.Messages;
    EXPECT_EQ(SortingLayers::Place("Messages"), 3);
    EXPECT_EQ(SortingLayers::Place("New"), 4);
    EXPECT_THAT(SortingLayers::Names(), ElementsAre("Sky", "Default", "Panels", "Messages", "New"));
}
