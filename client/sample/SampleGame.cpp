#include "engine/device/Folders.h"
#include "engine/device/Preferences.h"
#include "engine/draw/Sprite.h"
#include "engine/object/SceneObject.h"
#include "engine/object/Scenes.h"
#include "engine/pack/Pack.h"
#include "engine/pack/TextAsset.h"
#include "engine/web/WebRequest.h"

// What the sample game's scripts ask of native code.

namespace {

struct SampleGame {};

template <class T> T* FindAsset(std::string_view name) {
    for (Pack* pack : Pack::All())
        if (T* asset = pack->Load<T>(name))
            return asset;
    return nullptr;
}

// A page of the server that ./play starts, which it tells as "-CustomArgs:server=http://127.0.0.1:8080". None without a
// server.
std::shared_ptr<WebRequest> Fetch(std::string_view page) {
    constexpr std::string_view Name = "-CustomArgs:server=";
    for (const std::string& argument : Folders::Arguments())
        if (argument.starts_with(Name))
            return WebRequest::Get(argument.substr(Name.size()) + "/" + std::string(page));
    return nullptr;
}

const Class<SampleGame> s_Class("SampleGame", [](Builder<SampleGame>& c) {
    c.Function("LoadScene", &Scenes::LoadAdditive);
    c.Function("FindTemplate", &FindAsset<SceneObject>);
    c.Function("FindSprite", &FindAsset<Sprite>);
    c.Function("FindText", &FindAsset<TextAsset>);
    c.Function("GetNumber", [](std::string_view key) { return Preferences::GetInt(key); });
    c.Function("SetNumber", &Preferences::SetInt);
    c.Function("Fetch", &Fetch);
});

}  // namespace
