#pragma once

#include "client/assets/AssetBundleMD5.h"
#include "client/boot/update/UIResUpdateStateEnum.h"
#include "engine/base/OrderedMap.h"
#include "engine/object/Behaviour.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

class PackManifest;
class UI_ResUpdate_Panel_Update;

// The hot update. Knows what is installed, what has been downloaded and what the file server has; fetches what changed, and
// decides of every pack from where it is read (PackPlaces). The next start finishes an update that was broken off.
//
// It stands in the first scene and lives until the login screen releases it. LaunchManager leads the start, whose routine runs
// here.
class ResourceUpdateModule final : public Behaviour {
public:
    using VersionResult = std::pair<bool, std::string>;  // found, and which

    static const Ref<ResourceUpdateModule>& GetInst() { return m_Instance; }

    // --- The start ---

    void ReConnectServerAndDownload();  // begins anew with the first connection
    void ReleaseModule();
    void BreakOff();  // the same in the middle of an update
    static void DeleteLocalCache();
    void DeleteLocalCacheDialog();  // asks the player first, and begins anew without it

    const std::string& Url() const { return m_Url; }  // of the patch server
    void SetUrl(std::string url) { m_Url = std::move(url); }

    // --- The client's version ---

    static bool IsServerNew();  // everything that has changed comes from the server
    static void SetServerNew();
    static bool IsMiniClient();  // installed without its packs; stored
    static void SetIsMiniClient(bool is);
    static std::string m_sClientVersionABName();  // the pack that holds its file
    static VersionResult ParseClientJsonVersion(std::string_view text);
    // Without its version, what comes from the server would belong to none.
    Routine TryDownloadClientVersionFile();
    // What is loaded now counts, also when the server has published another version since it was asked for its own.
    static void TakeVersionFromPacks();

    // --- The update screen. Without one, nothing happens. ---

    Routine ShowUpdate();  // in the scene of the login screen. What is there already stays
    UI_ResUpdate_Panel_Update* UpdatePanel() const;
    void ShowLoadingPictures();  // if the servers have switched them on
    void StartPlayLoadingImage(bool resume);
    void PausePlayLoadingImage();
    void SetUIText(std::string_view describe, std::string_view detail, std::string_view extra);
    void ChangeUIState(UIResUpdateStateEnum state);

    // --- File lists ---

    bool CheckFileTxtMD5Ok() const { return m_CheckFileTxtMD5Ok; }  // the current one is at hand
    // Ends when it is. Only its digest is loaded when that fits the list of an earlier start.
    Routine DoDownloadFileTxt();
    const OrderedMap<std::string, std::int64_t>& ABNameAndFileSizeList() const { return m_ABNameAndSizeList; }
    static std::string ListedDigest(const std::string& packName);  // in the current file list; empty when it isn't there
    static void AddToFileTxtVerify(const std::string& packName);
    // A pack that can't be opened: the next check downloads it.
    static void ForgetPack(const std::string& packName);
    // The list of downloads reaches the disk in the background, seconds after a change or when somebody waits for it. Packs
    // that it doesn't name yet are loaded again after a kill.
    static void WriteVerifyListWhenDue();
    static bool IsVerifyListWritten();  // or it can't be
    Routine StoreVerifyList();          // the player makes room for it

    // --- Which packs to download ---

    void CheckLocalPathABFileList();
    const std::vector<std::string>& NeedUpdateABFileList() const { return m_NeedUpdateABFileList; }
    // Adds them up, and ends when they may come: the player agrees to a large download, and there is room for it.
    Routine CheckPatchABFileDiff();
    const std::vector<std::string>& PatchABFileDiffList() const { return m_PatchABFileDiffList; }
    std::int64_t NeedDownLoadAllSize() const { return m_NeedDownLoadAllSize; }
    void ForgetReplacedPacks();  // once they are about to come
    void SetPatchFileListToDPath();
    // What the server has no more would lie on the device for ever. The list of downloads names it as long as it does.
    void DeleteUnlistedPacks();

    // --- The manifest ---

    static PackManifest* GetMainBundleManifest();  // none: the server's has to be fetched
    // The name under which a fetched manifest was stored; empty when it wasn't.
    static std::string SaveNetAssetBundleManifestToCache(std::string_view bytes);
    static void RefreshDPathManifestFileAndClientJson();

    // --- Downloads ---

    // On any thread. Throws for a name that leads out of the platform's folder.
    static void SaveBytesToFile(std::string_view name, std::string_view bytes);
    static void NoteDownload(const AssetBundleMD5& pack);  // as it was measured

    void OnCreated() override;
    void OnStarted() override;
    void OnDestroyed() override;

private:
    static const Class<ResourceUpdateModule> s_Class;

    using FileList = OrderedMap<std::string, AssetBundleMD5>;  // by pack
    using Bytes = std::shared_ptr<const std::string>;
    using BytesCallback = std::function<bool(const Bytes&)>;   // false: this isn't what it should be

    static std::string ReadPackaged(const std::string& name);
    static bool CheckIsNewSetup();
    void FindInstalled();
    void StopStart();
    void DecideClientVersion();
    static VersionResult LoadVersionFileFromLocalABFile();
    static VersionResult LoadVersionFileFromCacheJsonFile();
    static void SaveNewClientJson(std::string_view bytes);
    static bool OnClientVersionFileDownloaded(const Bytes& bytes);
    Routine Reset();

    void OnUpdatePanelCreated(SceneObject* panel);

    static std::string FilesTextNamePath();
    static std::string FilesTextMD5NamePath();
    static std::string FilesTextVerifyNamePath();
    static std::optional<FileList> ReadList(std::string_view text);
    bool TryCheckFileTxt();
    static bool ReadFileTxtMD5AndCheck();
    void ParseFileList();
    static void ReadFileListJsonVerify();
    static void LoadSPathFileList();
    static void CopyFilsTextToFilesTextVerity();
    static void BeginWritingVerifyList();
    static void FinishVerifyList();
    static void DropVerifyList();

    static std::vector<std::string> GetCheckABNameList();
    void BuildPatchABFileDiffList();
    void FindUnlistedPacks();
    Routine AskToUpdate();
    std::int64_t SizeOfReplaced() const;

    // From the patch server, asking the player to try again as often as it fails.
    Routine DownloadAndWriteToFile(std::string name);
    Routine Download(std::string name, BytesCallback complete);
    static bool IsTaken(const BytesCallback& complete, const Bytes& bytes);
    Routine AskToRetry(std::string text);

    static inline Ref<ResourceUpdateModule> m_Instance;
    static inline std::string s_DPathOfPlatform, s_DPathOfPlatformWithSlash;
    static inline std::string m_PlatformName;
    static inline bool m_IsFirstSceneLoad = true;
    static inline OrderedMap<std::string, std::string> m_ABNameMD5List;  // of the current file list
    static inline FileList m_VerifyABMD5List;                            // what has been downloaded, as it was measured
    static inline FileList m_MeasuredPacks;                              // those that will be added to it in a moment
    static inline FileList m_SPathABMD5List;                             // what came with the application
    static inline bool m_IsNewManifestSaved = false;

    Ref<UI_ResUpdate_Panel_Update> m_UpdatePanel;
    std::string m_Url;
    std::vector<std::string> m_PatchABFileDiffList, m_NeedUpdateABFileList, m_UnlistedPacks;
    OrderedMap<std::string, std::int64_t> m_ABNameAndSizeList;
    bool m_CheckFileTxtMD5Ok = false;
    std::int64_t m_NeedDownLoadAllSize = 0;
};
