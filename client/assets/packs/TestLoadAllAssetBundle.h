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

// For those who make content: a scene with nothing but this opens every pack of a build, makes a copy of every template,
// loads every scene, and tells in the log what it finds. It reads the folder "AssetBundles" that lies beside the program's
// own folder "Assets", and closes all other packs.
class TestLoadAllAssetBundle final : public Behaviour {
public:
    static inline std::string assetBundlePath;  // the folder of the packs, with a slash at its end
    std::string scene_config = "Assets/VantorFramework/Config/client/SceneInfo.json";  // the path of a table of scenes, or empty

    void LoadSceneConfig();
    static std::string GetAssetsBundlePath();
    std::string GetSceneName(std::string_view packBaseName) const;  // as the table writes it; empty when it has none
    void CheckLoadAllABIsNormal();

    void OnStarted() override;

private:
    static const Class<TestLoadAllAssetBundle> s_Class;

    void Try(const std::string& packName, const PackManifest& manifest);
    static bool Open(const std::string& packName);  // false for one that is open already, or can't be opened
    void LoadSceneOf(const std::string& packName);
    void LoadObjectsOf(const std::string& packName);
    void InstantiateUnderSelf(const Object* original);
    static void ReplaceOtherVariant(const std::string& packName);

    static inline OrderedMap<std::string, Ref<Pack>> loadedPacks;  // by the names that the manifest has for them
    std::vector<std::string> sceneNames;
    std::vector<std::string> extraSceneNames;
    bool instantiateTemplates = true;
};
