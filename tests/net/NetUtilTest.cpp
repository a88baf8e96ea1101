#include "client/net/NetUtil.h"

#include "engine/device/App.h"
#include "engine/frame/WallClock.h"
#include "engine/object/Class.h"
#include "tests/frame/Witness.h"

#include <gtest/gtest.h>

// Connections, logins and downloads measure their waits with NetUtil::GetTickCount. The player's absence counts, too.
TEST(NetUtil, ItsClockGoesOnWhenTheCalendarIsPutBackAndWhileThePlayerIsAway) {
    FrameLoop loop(0.5);
    loop.Run();
    const std::uint64_t before = NetUtil::GetTickCount();
    WallClock::StartAt("2001-01-01T00:00:00");
    loop.Run(2);
    EXPECT_EQ(NetUtil::GetTickCount() - before, 1000);
    App::PauseFor(3600);
    loop.Run();
    EXPECT_EQ(NetUtil::GetTickCount() - before, 3'601'500);
}
