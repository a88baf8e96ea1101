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

// Opens all resource packs of the client: each one once, in the variant for this language and build, after the packs that it needs. A
// pack stays open while somebody refers to it.
class AssetBundleModule final : public Behaviour {
public:
    static constexpr std::string_view RootReference = "_VantorRoot";  // the referrer for all callers that give no name
    static constexpr float DelayRemoveTime = 15;                      // seconds that a pack stays after its last referrer

    // Creates the module; if there is one already, closes all packs. Then takes all variants but the language's from the configuration.
    static void Initialize();
    static const Ref<AssetBundleModule>& GetInst() { return s_Instance; }  // null before Initialize
    void AssetBundleModuleReset();
    static void CloseAll();  // all packs, also those that a destroyed module has left

    // --- Names ---

    // The platform's folder, which is also the name of the manifest's pack; empty for a platform without packs.
    static std::string PlatformName();
    static std::string GetABFileName(std::string_view category, std::string_view name, std::string_view extension);
    static std::string FullABNameToShortABName(std::string_view packName);  // "ui/login.vantor3d" is "login"
    // "UI_Main.vantor3d" is "ui_main.vantor3d.en" when there are variants and the language is English.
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
    // Called with the name of a pack that can't be opened. ResourceUpdateModule sets it, as this class may not depend on that.
    static inline void (*ForgetPack)(const std::string& packName) = nullptr;

    // --- Packs ---

    bool IsLoadingAB() const { return !bundleLoads.empty() || !assetLoads.empty(); }
    // Calls the listener once, when nothing is being loaded any more; it replaces an earlier one. Returns false, and doesn't call it,
    // if nothing is being loaded now.
    bool CheckAndListenLoadFinish(Callback<void()> listener);
    // Adds the referrer, if there is one. Null when the pack isn't loaded.
    std::shared_ptr<LoadedAB> GetLoadedAssetBundle(std::string_view packName, std::string_view referrer = {});
    // The callback gets null when the pack, or one that it needs, can't be opened.
    void LoadAssetBundleAsync(const std::string& packName, const std::string& referrer, LoadedABType type,
                              const AssetBundleLoadCallBack& callback);
    void LoadBundleAsset(const std::string& packName, const std::string& assetName, LoadedABType type, const AssetLoadCallBack& callback,
                         std::string_view referrer, const ClassInfo* assetType, bool unloadObjects);
    // Returns an asset of a pack that is loaded already. Null, and an error in the log, when it isn't.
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
    // The same for a name that may be either: the template's pack when there is a template of this name, else the pack of this name.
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
    // The pool of this name, made with one object when there is none.
    std::shared_ptr<GameObjectPool> PreloadPrefabSync(const std::string& templateName, PoolRootType rootType, SceneObject*);

    void LoadTemplateBundles();  // the table of all templates; before that, there are none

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
    OrderedMap<std::string, std::string> templateBundles;  // the pack of each template, by its name in small letters
    OrderedMap<std::string, std::string> variantRemapCache;
    std::vector<std::string> allVariantBundles;
    std::vector<std::shared_ptr<LoadedAB>> m_Removed;  // packs that RemoveAssetBundle is closing
    std::vector<std::string> m_RequestedNow;  // packs whose dependencies are being requested, to find cycles
    std::vector<std::pair<std::string, std::string>> m_Circles;  // a pack in m_RequestedNow, and one that needs it in turn
};
