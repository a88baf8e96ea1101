/*
 * Turns a row of the sound table into an AudioConfig, converting whole numbers to seconds and
 * fractions on the way, and later draws one of its clips by chance.
 */
#include "client/audio/AudioConfig.h"

#include "client/config/json/ConfigRow.h"
#include "engine/base/Random.h"

bool AudioConfig::ParseConfig(const ConfigRow& row) {
    // A cell with 1500 becomes 1.5 seconds.
    const auto seconds = [&row](std::string_view column) { return static_cast<float>(row.GetInt(column)) * 0.001f; };
    Priority = row.GetInt("priority");
    FadeinTime = seconds("ctrl_fadein");
    FadeoutTime = seconds("ctrl_fadeout");
    BgmCtrl = {.VolumeRate = static_cast<float>(row.GetInt("ctrl_bgm")) * 0.01f, .CtrlTime = seconds("ctrl_time")};
    // Appends, so parsing a second row into the same object would keep the clips of the first.
    for (const Json& clip : JsonValue::ElementsOf(row["content"]))
        ClipList.push_back({.ClipPath = std::string(clip["path"].Text()),
                            .Volume = static_cast<float>(clip["volume"].Integer()) / 100,
                            .PlayTimes = static_cast<int>(clip["times"].Integer())});
    return true;
}

const AudioConfig::ClipUnit* AudioConfig::GetPlayInfo() const {
    return ClipList.empty() ? nullptr : &ClipList[static_cast<std::size_t>(Random::Integer(0, static_cast<int>(ClipList.size())))];
}
