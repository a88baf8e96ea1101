#pragma once

#include "engine/base/OrderedMap.h"
#include "engine/object/Behaviour.h"
#include "engine/object/Class.h"

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

class LoadedAB;
class ResourceUpdateModule;

// Makes the game's packs usable at start: settles where they are read from, downloads what changed, at most ten at once, and
// loads those that scripts read from at any time.
class BundleLoadManager final : public Behaviour {
public:
    static BundleLoadManager* GetInst(SceneObject* host = nullptr);

    // Begins, and ends what an earlier call began. The callback comes when all is ready.
    void ABLoadMgrInit(std::function<void()> initOk);
    static bool IsBundleInitOk() { return m_IsBundleInitOk; }
    // The same once more, with everything from the server: what was downloaded doesn't fit the list, or can't be opened.
    void BeginAnew();
    bool MayBeginAnewUnasked();  // once, until all is loaded; then the player is asked each time

    // --- Progress, for the update screen ---

    static float LoadedProcess() { return m_LoadedProcess; }  // 0..1
    static void UpdateLoadedProcess();
    static const std::optional<std::vector<std::string>>& PatchABPaths() { return m_PatchABPaths; }
    static bool CheckIsDownloadPatchABFile(std::string_view packName);
    void SetABNameAndDownLoadTime(std::string_view packName, float seconds);  // a pack has been stored
    void ResetDownload();

    // --- Names and copies ---

    // "ui/login.vantor3d" is "login".
    static std::string FullABNameToShortABName(std::string_view packName);
    // "Art/UI/Login.png" is "Login". Throws without an ending.
    static std::string FullAssetNameToShortAssetName(std::string_view path);
    // A copy at the parent's origin, in its own size. None without a template.
    static SceneObject* InstantiateObject(const Object* original, std::string name, Transform* parent);

    void OnLateFrame() override;

private:
    static const Class<BundleLoadManager> s_Class;

    struct DownloadingABInfo {
        std::string ABName;
        bool IsLuaFile = false;
        float StartTime = 0;
    };

    Routine LoadAll();
    Routine DownloadPatchABFiles();
    static void InitPatchABList();
    void AddDownloadingRecord(std::string packName, bool isLuaFile, float startTime);
    bool CanStartDownload() const;
    void OnPatchABLoaded(LoadedAB* pack);
    static bool CheckNeedDownLoadPatchAB(const std::string& packName);
    void UpdateDownloadProgress();
    std::int64_t CountDownloads(ResourceUpdateModule& update);
    bool IsPatchOver();

    static inline Ref<BundleLoadManager> m_Instance;
    static inline bool m_IsBundleInitOk = false;
    static inline float m_LoadedProcess = 0;
    static inline std::optional<std::vector<std::string>> m_PatchABPaths;
    static inline OrderedMap<std::string, bool> m_PatchABLoaded;
    static inline int m_PatchABTotal = 0;
    static inline int m_PatchABLoadedNum = 0;
    static inline std::vector<DownloadingABInfo> m_DownloadingList;

    std::function<void()> m_InitOk;
    bool m_BeginsAnew = false;
    bool m_MayBeginAnewUnasked = true;
    int m_MaxDownloadNum = 10;
    OrderedMap<std::string, float> m_ABDownloadEndTimes;
    float m_LastSpeedTime = 0;
    std::int64_t m_FinishedBytes = 0;
    std::int64_t m_IntervalFinishedBytes = 0;
    std::int64_t m_ShownLoadedBytes = 0;
    std::int64_t m_IntervalPartialBytes = 0;
    OrderedMap<std::string, std::int64_t> m_PartialBytes;
    bool m_IsDownloading = false;
};
