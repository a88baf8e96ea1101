/*
 * Checks that the server's time, once set, runs on with frames and the device's clock, and reaches
 * scripts in milliseconds and whole seconds.
 */
#include "client/net/ServerTime.h"

#include "engine/frame/WallClock.h"
#include "engine/object/Class.h"
#include "tests/frame/Witness.h"
#include "tests/script/ScriptFixture.h"

#include <cstdlib>
#include <limits>

TEST_F(ScriptFixture, TheServersClockRunsOnBetweenItsMessages) {
    setenv("TZ", "Asia/Tokyo", 1);
    FrameLoop loop(0.5);
    loop.Run();
    WallClock::StartAt("1970-01-02T00:00:00");
    const auto clock = [&] {
        return Run("return LuaHelper.GetTickCount() .. ' ' .. LuaHelper.GetCurTime() .. ' ' .. LuaHelper.GetCurLocalTime()");
    };
    // Before any message the device's clock counts: midnight in Tokyo is 15:00 UTC the day before,
    // so 54,000 seconds, and 86,400 in local time.
    EXPECT_EQ(clock(), "54000000 54000 86400");
    ServerTime::Init(1'005'999, 29'805'999);
    loop.Run(20);
    EXPECT_EQ(clock(), "1015999 1015 29815");
    WallClock::StartAt("1970-01-02T01:00:00");  // the device's clock goes on by almost an hour without any frame
    EXPECT_EQ(clock(), "4605999 4605 33405");

    for (const double nonsense : {-1e9, -9.3e18, 9.3e18, std::numeric_limits<double>::quiet_NaN()}) {
        ServerTime::Init(nonsense, nonsense);
        EXPECT_EQ(ServerTime::GetCurTime() == 0, !(nonsense > 0));
    }
    ServerTime::Init(2000, 3000);
    EXPECT_EQ(clock(), "2000 2 3");
}
