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

// The hot update. Compares what is installed and what has been downloaded with what the patch server has. Decides which packs
// BundleLoadManager downloads, and from where each pack is read (PackPlaces). The next start finishes an update that was broken off.
//
// It is part of the first scene, and lives until the login screen releases it. LaunchManager::Start runs as its routine.
class ResourceUpdateModule final : public Behaviour {
public:
    using VersionResult = std::pair<bool, std::string>;  // whether the version's file could be read, and the version, which may be empty

    static const Ref<ResourceUpdateModule>& GetInst() { return m_Instance; }

    // --- The start ---

    void ReConnectServerAndDownload();  // begins anew with the first connection
    void ReleaseModule();
    void BreakOff();  // stops an update that is under way, and releases the module
    static void DeleteLocalCache();
    void DeleteLocalCacheDialog();  // asks the player first; then deletes the cache and begins anew

    const std::string& Url() const { return m_Url; }  // of the patch server
    void SetUrl(std::string url) { m_Url = std::move(url); }

    // --- The client's version ---

    static bool IsServerNew();  // whether packs have to be compared with the server's
    static void SetServerNew();
    static bool IsMiniClient();  // whether the client was installed without its packs, and still lacks them; kept in the preferences
    static void SetIsMiniClient(bool is);
    static std::string m_sClientVersionABName();  // the name of the pack with the version's file
    static VersionResult ParseClientJsonVersion(std::string_view text);
    // Downloads the file with the version of the server's packs, and stores it.
    Routine TryDownloadClientVersionFile();
    // Takes the client's version from the loaded packs: the server may have published another one since TryDownloadClientVersionFile.
    static void TakeVersionFromPacks();

    // --- The update screen. Without one, nothing happens. ---

    Routine ShowUpdate();  // loads the login screen's scene and creates the update screen there, unless they are there already
    UI_ResUpdate_Panel_Update* UpdatePanel() const;
    void ShowLoadingPictures();  // if the servers have switched them on
    void StartPlayLoadingImage(bool resume);
    void PausePlayLoadingImage();
    void SetUIText(std::string_view describe, std::string_view detail, std::string_view extra);
    void ChangeUIState(UIResUpdateStateEnum state);

    // --- File lists ---

    bool CheckFileTxtMD5Ok() const { return m_CheckFileTxtMD5Ok; }  // whether the stored file list was read, and fits its digest
    // Downloads the current file list. Only its digest, if that fits the list of an earlier start.
    Routine DoDownloadFileTxt();
    const OrderedMap<std::string, std::int64_t>& ABNameAndFileSizeList() const { return m_ABNameAndSizeList; }
    // Returns the pack's digest in the current file list; empty when the list doesn't name the pack.
    static std::string ListedDigest(const std::string& packName);
    static void AddToFileTxtVerify(const std::string& packName);
    // Call for a pack that can't be opened: the next check replaces it by a downloaded one. If the pack came with the application,
    // this only works until the next start, which uses that pack again.
    static void ForgetPack(const std::string& packName);
    // Writes the list of downloads on another thread, some seconds after a change. If the program is killed before that, packs that
    // the file doesn't name yet are downloaded again.
    static void WriteVerifyListWhenDue();
    static bool IsVerifyListWritten();  // begins to write the list if it has changed; also true when that has failed
    Routine StoreVerifyList();          // ends when the list is written; if that fails, asks the player to try again

    // --- Which packs to download ---

    void CheckLocalPathABFileList();
    const std::vector<std::string>& NeedUpdateABFileList() const { return m_NeedUpdateABFileList; }
    // Lists the packs to download, and adds up their sizes. Before a download of 1 MiB or more, shows the player the servers' update
    // notice, if there is one, and waits for consent and for enough room on the disk.
    Routine CheckPatchABFileDiff();
    const std::vector<std::string>& PatchABFileDiffList() const { return m_PatchABFileDiffList; }
    std::int64_t NeedDownLoadAllSize() const { return m_NeedDownLoadAllSize; }
    void ForgetReplacedPacks();  // removes packs that are about to be replaced from the list of downloads
    void SetPatchFileListToDPath();
    // Deletes downloaded packs that the server no longer has. The list of downloads names each until its file is deleted.
    void DeleteUnlistedPacks();

    // --- The manifest ---

    static PackManifest* GetMainBundleManifest();  // null: the server's has to be downloaded
    // Stores a manifest from the server, and returns the name of its file. Empty when it isn't stored: it differs from the file list,
    // or IsServerNew is false.
    static std::string SaveNetAssetBundleManifestToCache(std::string_view bytes);
    static void RefreshDPathManifestFileAndClientJson();

    // --- Downloads ---

    // Writes a file into the platform's folder. May be called on any thread. Throws for a name that leads out of that folder.
    static void SaveBytesToFile(std::string_view name, std::string_view bytes);
    static void NoteDownload(const AssetBundleMD5& pack);  // keeps a pack's measured size and digest for AddToFileTxtVerify

    void OnCreated() override;
    void OnStarted() override;
    void OnDestroyed() override;

private:
    static const Class<ResourceUpdateModule> s_Class;

    using FileList = OrderedMap<std::string, AssetBundleMD5>;  // by pack
    using Bytes = std::shared_ptr<const std::string>;
    using BytesCallback = std::function<bool(const Bytes&)>;   // returns false when the bytes can't be used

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

    // The first two download a file from the patch server. As often as that fails, they ask the player to try again.
    Routine DownloadAndWriteToFile(std::string name);
    Routine Download(std::string name, BytesCallback complete);
    static bool IsTaken(const BytesCallback& complete, const Bytes& bytes);
    Routine AskToRetry(std::string text);

    static inline Ref<ResourceUpdateModule> m_Instance;
    static inline std::string s_DPathOfPlatform, s_DPathOfPlatformWithSlash;
    static inline std::string m_PlatformName;
    static inline bool m_IsFirstSceneLoad = true;
    static inline OrderedMap<std::string, std::string> m_ABNameMD5List;  // of the current file list
    static inline FileList m_VerifyABMD5List;                            // the list of downloads; may also name installed packs
    static inline FileList m_MeasuredPacks;                              // downloads that AddToFileTxtVerify will add to the list
    static inline FileList m_SPathABMD5List;                             // the packs that came with the application
    static inline bool m_IsNewManifestSaved = false;

    Ref<UI_ResUpdate_Panel_Update> m_UpdatePanel;
    std::string m_Url;
    std::vector<std::string> m_PatchABFileDiffList, m_NeedUpdateABFileList, m_UnlistedPacks;
    OrderedMap<std::string, std::int64_t> m_ABNameAndSizeList;
    bool m_CheckFileTxtMD5Ok = false;
    std::int64_t m_NeedDownLoadAllSize = 0;
};
