#pragma once

#include "engine/base/OrderedMap.h"
#include "engine/object/Behaviour.h"
#include "engine/object/Ref.h"

#include <string>
#include <string_view>
#include <vector>

class Object;
class Pack;
class PackManifest;

// Tests all packs of a build, for those who make content. Put this component into an otherwise empty scene: it opens every pack, makes a
// copy of every template, loads the scenes that scene_config and extraSceneNames list, and logs what it finds. Start omni with --install
// and a folder that is called "Assets": the packs come from the folder "AssetBundles/Android" beside that. All other packs are closed.
class TestLoadAllAssetBundle final : public Behaviour {
public:
    static inline std::string assetBundlePath;  // the folder of the packs, with a slash at its end
    // The path of a JSON file with the names of scenes: {"scene_name": ["Meadow", "Town"]}. May be empty.
    std::string scene_config = "Assets/VantorFramework/Config/client/SceneInfo.json";

    void LoadSceneConfig();
    static std::string GetAssetsBundlePath();
    std::string GetSceneName(std::string_view packBaseName) const;  // the scene's name as the table writes it, or empty
    void CheckLoadAllABIsNormal();

    void OnStarted() override;

private:
    static const Class<TestLoadAllAssetBundle> s_Class;

    void Try(const std::string& packName, const PackManifest& manifest);
    static bool Open(const std::string& packName);  // false if the pack is open already, or can't be opened
    void LoadSceneOf(const std::string& packName);
    void LoadObjectsOf(const std::string& packName);
    void InstantiateUnderSelf(const Object* original);
    static void ReplaceOtherVariant(const std::string& packName);

    static inline OrderedMap<std::string, Ref<Pack>> loadedPacks;  // by the names that the manifest has for them
    std::vector<std::string> sceneNames;
    std::vector<std::string> extraSceneNames;
    bool instantiateTemplates = true;  // false: makes no copies of templates
};
