/*
 * Opens the game's packs, then builds the script state and runs the start files in it. The order
 * matters: OnCreated opens the packs that Loader::ReadFile searches, and OnStarted makes the
 * loader current and readies the state before the first DoFile.
 */
#include "engine/app/GameScripts.h"

#include "engine/device/Folders.h"
#include "engine/object/SceneObject.h"
#include "engine/pack/Pack.h"
#include "engine/pack/PackManifest.h"
#include "engine/pack/TextAsset.h"
#include "engine/script/ScriptBeat.h"

void GameScripts::OnCreated() {
    GetSceneObject().KeepAcrossLoads();
    for (const std::string& file : m_Packs) {
        const std::string path = Folders::Packaged() + "/" + file;
        Pack* const pack = Pack::Open(path);
        // Listed names are relative to the manifest's own folder: for "Android/Android", the path
        // is cut behind its last slash, so that "ui" becomes "Android/ui". A pack that is null or
        // has no manifest adds no others.
        if (const auto* manifest = pack ? pack->Load<PackManifest>("AssetBundleManifest") : nullptr)
            for (const std::string& name : manifest->AllPacks())
                Pack::Open(path.substr(0, path.rfind('/') + 1) + name);
    }
}

void GameScripts::OnStarted() {
    ScriptLoader::SetCurrent(&m_Loader);
    m_State = std::make_unique<ScriptState>();
    for (const char* module : {"pb", "lpeg", "bit", "socket.core", "protobuf.c", "cjson", "cjson.safe"})
        m_State->OpenModule(module);
    m_State->RegisterClasses();
    m_State->RegisterWaits(*this);
    m_State->Start();
    GetSceneObject().AddComponent<ScriptBeat>()->Begin();
    for (const std::string& file : m_Start)
        m_State->DoFile(file);
}

void GameScripts::OnDestroyed() {
    m_State = nullptr;
}

std::optional<std::string> GameScripts::Loader::ReadFile(const std::string& name) {
    // "Main" and "Main.lua" both become "lua/Main.lua". If several packs have it, the first in
    // Pack::All wins.
    const std::string path = "lua/" + name + (name.ends_with(".lua") ? "" : ".lua");
    for (Pack* pack : Pack::All())
        if (const auto* script = pack->Load<TextAsset>(path))
            return script->Bytes();
    return std::nullopt;
}

const Class<GameScripts> GameScripts::s_Class("GameScripts", [](Builder<GameScripts>& c) {
    c.Base<Behaviour>();
    c.Saved("Packs", &GameScripts::m_Packs);
    c.Saved("Start", &GameScripts::m_Start);
});
