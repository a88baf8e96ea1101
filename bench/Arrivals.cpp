#include "bench/Measure.h"

#include "client/scenes/SceneSchedulerNative.h"
#include "engine/base/Text.h"
#include "engine/draw/Rendering.h"
#include "engine/draw/Texture2D.h"
#include "engine/frame/Clock.h"
#include "engine/object/Class.h"
#include "tests/SecondsOfWork.h"
#include "tests/sample/RunningGame.h"

#include <algorithm>
#include <cstdlib>

namespace {

// The sample game with its servers, drawn as with a window, and a player on the way to the meadow. The graphics driver has to compile
// all shader programs, as at the very first start.
class WatchedGame : public RunningGame {
public:
    void TestBody() override {}

    WatchedGame() {
        setenv("MESA_SHADER_CACHE_DISABLE", "1", 1);
        Rendering::SavePictureOf(1'000'000'000, "");
        Enter();
        Clock::SetFixedFrameTime(0);  // with a fixed frame time, everything would be prepared for drawing in one long frame
    }

    // Returns how much processor time the longest frame took from the arrival on, in seconds.
    double Arrive() {
        double longest = 0;
        while (SceneSchedulerNative::IsBusy())
            longest = Frame();
        for (int i = 0; i < 40; ++i)
            longest = std::max(longest, Frame());
        return longest;
    }
    double GoOn(const char* script) {
        Arrive();
        Script(script);
        return Arrive();
    }

private:
    double Frame() {
        return SecondsOfWork([this] {
            Loop.Run();
            m_Pixel->ReadPixels({0, 0, 1, 1}, 0, 0);
        });
    }

    const Keep<Texture2D> m_Pixel = new Texture2D(1, 1);
};

const FirstTime s_Meadow("The first arrival in the meadow: longest frame", 25, [] { return WatchedGame().Arrive(); });
const FirstTime s_Pond("The first arrival at the pond, likewise", 25, [] {
    return WatchedGame().GoOn("local Places = require 'Places/Places' Places.Go(Places.Pond)");
});
const FirstTime s_Town("The first arrival in the town, likewise", 25, [] {
    return WatchedGame().GoOn("local Places = require 'Places/Places' Places.Go(Places.Town)");
});
const FirstTime s_Battle("The first arrival on the battlefield, likewise", 25, [] {
    return WatchedGame().GoOn("require('Places/Battlefield').Enter()");
});

}  // namespace
