#pragma once

#include "engine/base/Json.h"

#include <iterator>
#include <random>

// Returns a copy in which one value, at any depth, is missing or replaced by another one, mostly of another kind. `sound` mustn't be
// empty.
inline Json SpoiltJson(const Json& sound, std::mt19937& random) {
    const Json wrong[] = {nullptr, false, -1, 1e300, "?", Json::Array(), Json::Object()};
    const auto pick = [&](std::size_t count) { return random() % count; };
    const auto spoil = [&](const Json& value) {
        return value.Count() > 0 && pick(4) ? SpoiltJson(value, random) : wrong[pick(std::size(wrong))];
    };
    const std::size_t place = pick(sound.Count());
    if (sound.IsArray()) {
        Json list = Json::Array();
        for (std::size_t i = 0; i < sound.Count(); ++i)
            list.Add(i == place ? spoil(sound[i]) : sound[i]);
        return list;
    }
    Json object = sound;
    const JsonMember& member = sound.Members()[place];
    if (pick(4))
        object.Set(member.Name, spoil(member.Value));
    else
        object.Remove(member.Name);
    return object;
}
