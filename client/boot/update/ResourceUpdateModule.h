#pragma once

#include "client/assets/AssetBundleMD5.h"
#include "client/boot/update/UIResUpdateStateEnum.h"
#include "engine/base/OrderedMap.h"
#include "engine/object/Behaviour.h"
#include "engine/pack/PackManifest.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

class HttpDownloader;
class Pack;
class UI_ResUpdate_Panel_Update;

// Which copy of the client's resources is the newest: the one that came with the application (SPath), the downloaded one
// (DPath), or the server's, which then replaces one of them.
enum class ClientVersionNewType : int { None = 0, SPathNew = 1, DPathNew = 2, ServerNew_SPath = 3, ServerNew_DPath = 4 };

// How a pack's file compares with the current file list.
enum class ABFileMD5State : int {
    None = 0, DirectoryNotExist = 1, ExistAndMD5Same = 2, ExistAndMD5Diff = 3, FileNotExist = 4, MD5NotExit = 5,
};

// The hot update. Knows what is installed, what has been downloaded and what the file server has; fetches what changed, and
// tells of every pack from where it is to be read. The next start finishes an update that was broken off.
//
// It stands in the first scene, lives until the login screen releases it, and owns the update screen.
class ResourceUpdateModule final : public Behaviour {
public:
    using FileList = OrderedMap<std::string, AssetBundleMD5>;      // by pack
    using VersionResult = std::pair<bool, std::string>;            // found, and which
    using Bytes = std::shared_ptr<const std::string>;
    using BytesCallback = std::function<bool(const Bytes&)>;       // false: this isn't what it should be

    static ResourceUpdateModule* GetInst() { return m_Instance.Get(); }

    static inline const std::string TheNewString = "New";  // ends the names of files that an unfinished update has fetched

    // --- Where files lie. Folders of packs are named after the platform. ---

    static std::string DPath_Url();  // downloads; ends with "/", as the next one does
    static std::string SPath_Url();  // what came with the application
    static const std::string& DPath_Url_WithPlatformName() { return s_DPathOfPlatform; }
    static const std::string& DPath_Url_WithPlatformNameWithBackSlant() { return s_DPathOfPlatformWithSlash; }
    static const std::string& PlatformName() { return m_PlatformName; }
    // The folder, without the platform's, from which this pack is read. Holds until the next update, also after the release.
    static std::string GetDataReadPath(std::string_view packName);
    static bool CheckCanLoadFromSPath(std::string_view packName);
    static bool CheckCanLoadFromDPath(std::string_view packName);

    // --- State of the update ---

    const std::string& Url() const { return m_Url; }  // of the patch server
    void SetUrl(std::string url) { m_Url = std::move(url); }
    bool isDown() const { return m_IsDown; }                        // the check has ended and all packs are loaded
    bool isClientFileDown() const { return m_IsClientFileDown; }    // the server's version file is there
    static ClientVersionNewType ClientVersionType() { return m_ClientVersionType; }
    static void SetClientVersionType(ClientVersionNewType type) { m_ClientVersionType = type; }
    static bool IsServerNew();                                      // everything that has changed comes from the server
    bool IsNewSetup() const { return m_IsNewSetup; }                // the application was installed since the last start
    void SetIsNewSetup(bool is) { m_IsNewSetup = is; }
    bool CheckIsFirstRun() const { return m_IsNewSetup; }
    static bool IsMiniClient();                                     // installed without its packs; stored
    static void SetIsMiniClient(bool is);
    bool IsContinueDownloadABFile() const { return m_IsContinueDownloadABFile; }  // the player agrees, or wasn't asked
    void SetIsContinueDownloadABFile(bool is) { m_IsContinueDownloadABFile = is; }
    static std::string NowVersionCodeOrBuildNumber();
    void SaveNewSetupCheckStringToPlayerPrefs(std::string_view text);
    void SaveBundleIdentifierVersionToPlayerPrefs();
    static inline bool IsIOSSPMode = false;                         // a build for a store's reviewers
    bool IsResetting = false;                                       // the cache is being cleared
    bool IsShowDeleteLocalCacheDialog = false;

    void ReConnectServerAndDownload();
    void ReDownload();
    void TryDownload();
    void ReleaseModule();
    void BreakOff();  // the same in the middle of an update

    // --- The client's version ---

    static std::string m_sClientVersionABName();                    // the pack that holds its file
    static std::pair<bool, std::string> ReadABFile(std::string_view folder, std::string_view packName);
    static VersionResult LoadVersionFileFromABFile(bool fromPackage);
    static VersionResult LoadVersionFileFromLocalABFile() { return LoadVersionFileFromABFile(true); }
    static VersionResult LoadVersionFileFromCacheABFile() { return LoadVersionFileFromABFile(false); }
    static VersionResult LoadVersionFileFromCacheJsonFile();
    static VersionResult ParseClientJsonVersion(std::string_view text);
    void DecideClientVersion();
    void TryDownloadClientVersionFile();  // then wait for isClientFileDown
    static void SaveNewClientJson(std::string_view bytes);
    // What is loaded now counts, also when the server has published another version since it was asked for its own.
    static void TakeVersionFromPacks();

    // --- The update screen. Without one, nothing happens. ---

    void ShowUpdateIfNoPanel();
    void ShowUpdate();
    void StartPlayLoadingImage(bool resume);
    void PausePlayLoadingImage();
    void SetLoadingImageState(int buttonType, std::string_view link1, std::string_view link2, int nextImageSeconds);
    void SetUIText(std::string_view describe, std::string_view detail, std::string_view extra);
    void ChangeUIState(UIResUpdateStateEnum state);
    void SetShowJumpButton(bool show);

    // --- File lists: paths are below DPath_Url or SPath_Url ---

    const std::string& FilesTextNamePath();
    const std::string& FilesTextMD5NamePath();
    const std::string& FilesTextVerifyNamePath();
    bool ExistsDPathFileList();
    bool DownloadFileTxtOk() const { return m_DownloadFileTxtOk; }
    bool DownloadFileTxtMD5Ok() const { return m_DownloadFileTxtMD5Ok; }
    bool CheckFileTxtMD5Ok() const { return m_CheckFileTxtMD5Ok; }
    const OrderedMap<std::string, std::int64_t>& ABNameAndFileSizeList() const { return m_ABNameAndSizeList; }
    void TryCheckFileTxt(bool retry);
    void ReadFileTxtMD5AndCheck(std::string_view text);
    void ParseFileList(std::string_view text);
    void TryDownloadFileTxt(bool resetRetryCount);
    Routine DoDownloadFileTxt();
    void LoadSPathFileList();
    void ReadFileListJsonVerify();
    void CopyFilsTextToFilesTextVerity(bool force, bool fromPackage);
    static void AddToFileTxtVerify(const std::string& packName);
    // A pack that can't be opened: the next check downloads it.
    static void ForgetPack(const std::string& packName);
    // The list of downloads reaches the disk in the background, seconds after a change or when somebody waits for it. Packs
    // that it doesn't name yet are loaded again after a kill.
    static void WriteVerifyListWhenDue();
    static bool IsVerifyListWritten();
    static ABFileMD5State CheckABFileMD5State(const std::string& packName, bool isDPath, bool useVerifyRecord,
                                              bool withNewSuffix, bool skipPlainCheck);
    static bool CheckABFileExistAndMD5(const std::string& packName, bool isDPath, bool useVerifyRecord, bool withNewSuffix,
                                       bool skipPlainCheck);
    static bool CheckDPathABFileExist(std::string_view packName);
    static std::string ListedDigest(const std::string& packName);  // in the current file list; empty when it isn't there
    void StartCheckABFile();  // then wait for isDown

    // --- Which packs to download ---

    static std::string GetFileExtension(std::string_view name);
    std::vector<std::string> FilterABNamesByVariant(std::vector<std::string> names);
    std::vector<std::string> GetCheckABNameList();
    void CheckLocalPathABFileList();
    void CheckPatchABFileDiff();
    void SetPatchFileListToDPath();
    const std::vector<std::string>& NeedUpdateABFileList() const { return m_NeedUpdateABFileList; }
    const std::vector<std::string>& PatchABFileDiffList() const { return m_PatchABFileDiffList; }
    std::int64_t NeedDownLoadAllSize() const { return m_NeedDownLoadAllSize; }

    // --- Manifests ---

    PackManifest* SPathABManifest() const { return m_SPathABManifest.Get(); }
    PackManifest* DPathABManifest() const { return m_DPathABManifest.Get(); }
    PackManifest* GetMainBundleManifest();  // none: the server's has to be fetched
    bool LoadDPathABManifestFile();
    // The name under which a fetched manifest was stored; empty when it wasn't.
    static std::string SaveNetAssetBundleManifestToCache(std::string_view bytes);
    static void RefreshDPathManifestFileAndClientJson();
    static bool CheckAssetBundleManifestFileMD5(bool withNewSuffix);

    // --- Files ---

    // Into the platform's folder of the downloads. Throws for a name that leads out of it.
    static void SaveBytesToFile(std::string_view name, std::string_view bytes);
    static void WriteDownload(std::string_view name, std::string_view bytes);  // the same without a word; on any thread
    static void NoteDownload(const AssetBundleMD5& pack);                      // and the word
    // From the patch server, asking the player to try again as often as it fails.
    Routine DownloadAndWriteToFile(std::string file, BytesCallback complete);
    static void DeleteLocalCache();
    void DeleteLocalCacheDialog(bool isLogin);
    Routine Reset();

    void OnCreated() override;
    void OnStarted() override;
    void OnDestroyed() override;

private:
    static const Class<ResourceUpdateModule> s_Class;

    bool CheckIsNewSetup();
    static std::string ReadPackaged(const std::string& name);
    void InternalStart();
    void LoadInstalledManifest();
    bool LoadSPathManifest();
    static PackManifest* LoadPackManifest(const std::string& folder, const std::string& packName);

    bool OnClientVersionFileDownloaded(const Bytes& bytes);

    Routine ShowUpdateRoutine();
    void OnUpdatePanelCreated(SceneObject* panel);

    static const std::string& PathOf(std::string& path, const std::string& fileName);
    static std::optional<FileList> ReadList(std::string_view text);
    void OnFileListDownloaded();
    static void BeginWritingVerifyList();
    static void FinishVerifyList();
    static void DropVerifyList();

    void AddToDownloadABList(const std::string& packName);
    void BuildPatchABFileDiffList();
    void ForgetReplacedPacks();
    bool AskToUpdate();
    void BeginUpdate();
    std::int64_t SizeOfReplaced() const;
    void ShowUpdating();

    static bool IsTaken(const BytesCallback& complete, const Bytes& bytes);
    void AskToRetry(std::string text, std::function<void()> retry);
    void BeginAnewWithoutCache();

    static inline Ref<ResourceUpdateModule> m_Instance;
    static inline std::string s_DPathOfPlatform, s_DPathOfPlatformWithSlash;
    static inline std::string m_PlatformName;
    static inline bool m_IsFirstSceneLoad = true;
    static inline OrderedMap<std::string, std::string> m_ABNameMD5List;  // of the current file list
    static inline FileList m_VerifyABMD5List;                            // what has been downloaded, as it was measured
    static inline FileList m_MeasuredPacks;                              // those that will be added to it in a moment
    static inline FileList m_SPathABMD5List;                             // what came with the application
    static inline bool m_IsNewManifestSaved = false;
    static inline ClientVersionNewType m_ClientVersionType = ClientVersionNewType::None;
    static inline std::vector<std::string> m_LoadFromSPathABFileList, m_LoadFromDPathABFileList;

    Ref<UI_ResUpdate_Panel_Update> m_UpdatePanel;
    bool m_IsDown = false, m_IsClientFileDown = false;
    std::string m_Url;
    Use<PackManifest> m_SPathABManifest, m_DPathABManifest;
    std::vector<std::string> m_PatchABFileDiffList, m_NeedUpdateABFileList, m_CheckABNameList;
    bool m_IsNewSetup = false;
    OrderedMap<std::string, std::int64_t> m_ABNameAndSizeList;
    bool m_DownloadFileTxtOk = false, m_DownloadFileTxtMD5Ok = false, m_CheckFileTxtMD5Ok = false;
    int m_FileTxtRetryCount = 0;
    std::string m_FilesTextNamePath, m_FilesTextVerifyNamePath, m_FilesTextMD5NamePath;
    std::shared_ptr<HttpDownloader> m_Downloader;
    std::int64_t m_NeedDownLoadAllSize = 0;
    bool m_IsContinueDownloadABFile = false;
};
