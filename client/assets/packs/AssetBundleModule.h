#pragma once

#include "client/assets/AssetBundleMD5.h"
#include "client/assets/pools/PoolRootType.h"
#include "client/assets/packs/LoadedAB.h"
#include "engine/base/OrderedMap.h"
#include "engine/object/Behaviour.h"
#include "engine/object/Class.h"
#include "engine/pack/PackManifest.h"

#include <array>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

class AssetLoad;
class AudioClip;
class BundleLoadRequest;
class GameObjectPool;
class Sprite;
class TextAsset;
enum class UIConfigTypeEnum : int;

enum class AssetBundleReleaseMode : int { IMMEDIATELY = 0, DELAY = 1 };

// Opens the resource packs of the client: each one once, in the variant for this language and build, after the packs that it needs. A
// pack stays open while somebody refers to it.
class AssetBundleModule final : public Behaviour {
public:
    static constexpr std::string_view RootReference = "_VantorRoot";  // the referrer when LoadBundleAsset is called without one
    static constexpr float DelayRemoveTime = 15;                      // seconds that delayed removals wait at least

    // Creates the module; if there is one already, closes all packs. Then takes all variants but the language's from the configuration.
    static void Initialize();
    static const Ref<AssetBundleModule>& GetInst() { return s_Instance; }  // null before Initialize
    void AssetBundleModuleReset();
    static void CloseAll();  // all packs, also those that a destroyed module has left

    // --- Names ---

    // The platform's folder, which is also the name of the manifest's pack; empty in the editor.
    static std::string PlatformName();
    static std::string GetABFileName(std::string_view category, std::string_view name, std::string_view extension);
    static std::string FullABNameToShortABName(std::string_view packName);  // "ui/login.vantor3d" is "login"
    // "UI_Main.vantor3d" is "ui_main.vantor3d.en" if there is such a pack and the language is English.
    std::string RemapVariantName(const std::string& packName);
    const std::string& ConfigVariantName() const { return activeVariants[0]; }
    void SetConfigVariantName(std::string name) { activeVariants[0] = std::move(name); }
    const std::string& LanguageVariantName() const { return activeVariants[1]; }
    void SetLanguageVariantName(std::string name) { activeVariants[1] = std::move(name); }
    const std::string& ReviewUIVariantName() const { return activeVariants[2]; }
    void SetReviewUIVariantName(std::string_view name);
    const std::string& ReviewArtVariantName() const { return activeVariants[3]; }
    void SetReviewArtVariantName(std::string_view name);
    void GetLanguageGameSetting();  // sets LanguageVariantName to the player's language

    PackManifest* AssetBundleManifestObject() const { return m_Manifest.Get(); }  // null before SetManifest
    void SetManifest(PackManifest* manifest);
    // Called with the name of a pack that can't be opened. ResourceUpdateModule sets this function, since
    // AssetBundleModule may not depend on that class.
    static inline void (*ForgetPack)(const std::string& packName) = nullptr;

    // --- Packs ---

    bool IsLoadingAB() const { return !bundleLoads.empty() || !assetLoads.empty(); }
    // Calls the listener once, when nothing is being loaded any more. A new listener replaces an earlier one. Returns
    // false, and never calls the listener, if nothing is being loaded now.
    bool CheckAndListenLoadFinish(Callback<void()> listener);
    // Returns a loaded pack, and adds the referrer to it unless that is empty. Null when the pack isn't loaded.
    std::shared_ptr<LoadedAB> GetLoadedAssetBundle(std::string_view packName, std::string_view referrer = {});
    // The callback gets null when the pack, or one that it needs, can't be opened.
    void LoadAssetBundleAsync(const std::string& packName, const std::string& referrer, LoadedABType type,
                              const AssetBundleLoadCallBack& callback);
    void LoadBundleAsset(const std::string& packName, const std::string& assetName, LoadedABType type, const AssetLoadCallBack& callback,
                         std::string_view referrer, const ClassInfo* assetType, bool unloadObjects);
    // Returns an asset of a pack that is loaded already. Null when the pack has no such asset and, with an error in the
    // log, when the pack isn't loaded. An empty referrer isn't added to the pack: then there is nothing to release.
    Object* LoadBundleAssetSync(const std::string& packName, std::string_view assetName, std::string_view referrer,
                                const ClassInfo& assetType);
    template <class T> T* LoadBundleAssetSync(const std::string& packName, std::string_view assetName, std::string_view referrer) {
        return static_cast<T*>(LoadBundleAssetSync(packName, assetName, referrer, Class<T>::Info()));
    }

    static AssetBundleReleaseMode ReleaseMode() { return s_ReleaseMode; }
    static inline bool IsGCInThisLoading = false;  // a change of scenes that frees unused memory is under way
    void RemoveAssetBundle(const std::string& packName);
    void ReleaseNeeds(const std::vector<std::string>& packNames, std::string_view referrer);
    void DelayRemoveAssetBundle(const std::shared_ptr<LoadedAB>& pack);
    bool CheckInDelayRemoveList(const LoadedAB& pack) const;
    // A change of scenes that frees unused memory calls these two, in this order. It began in the frame firstFrame: what was requested
    // since then belongs to the next scene, and stays.
    void ReleaseDependenceOnChangeScene(int firstFrame);
    void CheckDelayRemoveAB();

    // --- What the game loads, by the names that it uses ---

    bool HasTemplate(std::string_view name) const;  // in any pack, loaded or not
    SceneObject* LoadPrefabSync(std::string_view templateName, std::string_view referrer);
    void LoadPrefabAsync(std::string_view templateName, const Callback<void(SceneObject*)>& callback, std::string_view referrer);
    // Removes the referrer from a template's pack, or from the pack with this name.
    void ReleaseResource(std::string_view name, std::string_view referrer, bool isTemplate);
    // Calls ReleaseResource for a name that may be a template's or a pack's. If there is a template of this name, its pack is meant.
    void ReleaseNamed(std::string_view name, std::string_view referrer);
    void LoadSceneAsync(std::string_view sceneName, const Callback<void()>& callback);
    bool IsScenePackLoaded(std::string_view sceneName);
    // Returns false when the table has no such picture; then the callback isn't called.
    bool LoadSprite(UIConfigTypeEnum kind, int id, const Callback<void(Sprite*)>& callback, bool unloadObjects);
    void LoadBGM(std::string_view musicName, const Callback<void(AudioClip*)>& callback);
    AudioClip* LoadSE(std::string_view soundName);
    std::optional<std::string> LoadLua(std::string_view path);
    std::optional<std::string> LoadConfig(std::string_view name, std::string_view extension);
    std::optional<std::string> LoadConfigBytes(std::string_view name, std::string_view extension);
    std::optional<std::string> LoadConfigString(std::string_view name, std::string_view extension);
    // Returns the pool for copies of this template. If there is none, makes one with one copy, or returns null when there is no such
    // template or its pack isn't loaded.
    std::shared_ptr<GameObjectPool> PreloadPrefabSync(const std::string& templateName, PoolRootType rootType, SceneObject*);

    void LoadTemplateBundles();  // reads the table of all templates; before this call, no template is found

    void OnFrame() override;

private:
    static const Class<AssetBundleModule> s_Class;

    void RequestDependencies(const std::string& packName);
    void OnAssetBundleLoaded(LoadedAB* pack, const std::string& packName, const std::string& assetName, const AssetLoadCallBack& callback,
                             const ClassInfo* assetType, bool unloadObjects);
    void UpdateAssetBundleLoad();
    void FinishLoad(std::shared_ptr<BundleLoadRequest> request);
    void GiveUp(const BundleLoadRequest& failed);
    void UpdateAssetLoad();
    void NotifyLoadFinish();

    const std::string* FindTemplateBundle(std::string_view templateName) const;
    TextAsset* LoadTextAsset(std::string_view path, std::string_view extension, std::string_view suffix = {});
    static std::string ConfigPath(std::string_view name);

    static inline Ref<AssetBundleModule> s_Instance;
    static inline AssetBundleReleaseMode s_ReleaseMode = AssetBundleReleaseMode::IMMEDIATELY;
    static inline OrderedMap<std::string, std::string> fileNameCache;
    static inline OrderedMap<std::string, std::shared_ptr<BundleLoadRequest>> bundleLoads;
    static inline OrderedMap<std::string, std::shared_ptr<AssetLoad>> assetLoads;  // by pack, asset and class
    static inline OrderedMap<std::string, std::shared_ptr<LoadedAB>> loadedBundles;
    static inline std::vector<std::shared_ptr<LoadedAB>> delayRemoveList;

    std::array<std::string, 4> activeVariants;  // build, language, interface and art for a store's reviewers; the first that fits is used
    Callback<void()> loadFinishListener;
    Use<PackManifest> m_Manifest;
    OrderedMap<std::string, std::string> templateBundles;  // the pack of each template, by the template's name in small letters
    OrderedMap<std::string, std::string> variantRemapCache;
    std::vector<std::string> allVariantBundles;
    std::vector<std::shared_ptr<LoadedAB>> m_Removed;  // packs that RemoveAssetBundle is closing
    std::vector<std::string> m_RequestedNow;  // packs whose dependencies are being requested, to find cycles
    std::vector<std::pair<std::string, std::string>> m_Circles;  // a pack in m_RequestedNow, and one that needs it in turn
};
