#pragma once

#include "engine/base/OrderedMap.h"
#include "engine/object/Behaviour.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

class LoadedAB;
class ResourceUpdateModule;
template <class T> class Class;

// Makes the game's packs usable at start: settles where they are read from, downloads what changed, at most ten at once, and
// loads those that scripts read from at any time.
class BundleLoadManager final : public Behaviour {
public:
    static BundleLoadManager* GetInst(SceneObject* host = nullptr);

    // Ends when all is ready, however often that has to begin anew.
    Routine ABLoadMgrInit();
    static bool IsBundleInitOk() { return m_IsBundleInitOk; }  // and the disk has it, too
    // With everything from the server: what was downloaded doesn't fit the list, or can't be opened.
    void BeginAnew();
    bool MayBeginAnewUnasked();  // once, until all is loaded; then the player is asked each time

    // --- Progress, for the update screen ---

    static float LoadedProcess() { return m_LoadedProcess; }  // 0..1
    void ResetDownload();

    void OnLateFrame() override;

private:
    static const Class<BundleLoadManager> s_Class;

    void BeginLoading();
    Routine LoadAll();
    Routine DownloadPatchABFiles();
    bool CanStartDownload(const std::string& packName) const;
    void OnPatchABLoaded(LoadedAB* pack);
    void UpdateDownloadProgress();
    std::int64_t CountDownloads(ResourceUpdateModule& update);

    static inline Ref<BundleLoadManager> m_Instance;
    static inline bool m_IsLoaded = false, m_IsBundleInitOk = false;
    static inline float m_LoadedProcess = 0;

    bool m_MayBeginAnewUnasked = true;
    int m_MaxDownloadNum = 10;
    std::vector<std::string> m_DownloadingList;  // packs
    float m_LastSpeedTime = 0;
    std::int64_t m_FinishedBytes = 0;
    std::int64_t m_IntervalFinishedBytes = 0;
    std::int64_t m_ShownLoadedBytes = 0;
    std::int64_t m_IntervalPartialBytes = 0;
    OrderedMap<std::string, std::int64_t> m_PartialBytes;
    bool m_IsDownloading = false;
};
