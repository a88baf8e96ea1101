#pragma once

#include "engine/base/Json.h"
#include "tools/omni-pack/Classes.h"
#include "tools/omni-pack/Content.h"
#include "tools/omni-pack/ContentFolder.h"
#include "tools/omni-pack/DataWriter.h"
#include "tools/omni-pack/PackData.h"
#include "tools/omni-pack/PackStore.h"

#include <atomic>
#include <deque>
#include <map>
#include <mutex>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

// Packs a content folder: the packs, their manifest, the file list and the built-in resources. Does again only what has
// changed since the last time, several packs at once; the same content always gives the same bytes.
//
//     OUT/resources.pack            built-in resources
//     OUT/Android/Android           the manifest, a pack too
//     OUT/Android/NAME.vantor3d     packs
//     OUT/Android/FileList.json     size and digest of each, and the list's own digest in FileList.json.md5
//                                   (PackStore.h tells what differs when the client's settings ask for it)
//     OUT/PkgCustomCfg.json         files that stand in no folder of the content, or in its folder server/, as they are
//     OUT/.omni-pack                what the next run has to know
//
// The built-in resources also get a text asset "encrypt_key": the key with which scripts encrypt what they store. It comes from a file
// outside of the content, which is created when it is missing. Keep that file for all builds for players: with another key, the data that
// they have stored can't be read any more.
class Packing final : AssetFinder {
public:
    // `server` is the folder for the file server's packs; empty: there is none.
    Packing(std::string content, std::string output, std::string server, const std::string& classFile, std::string keyFile);

    // Returns false when something in the content is wrong. Packs without a problem may be written all the same, but the manifest and
    // the file list stay as they were.
    bool Run();

    std::vector<std::string> Problems;  // each begins with a file, and its line if that is known, or with a pack's name
    std::vector<std::string> Warnings;  // about content that can be packed; each begins with a file or folder
    std::vector<std::string> Notes;     // about the whole game: what keeps players out, or needs a new build of the program
    int PackCount = 0;
    std::atomic<int> PacksWritten = 0, PacksChanged = 0;  // written packs that haven't changed got the same bytes as before

private:
    // An asset or a scene that a content file describes. The Class of a scene is empty.
    struct Made {
        std::string Class, Name;
    };
    struct Description {
        std::vector<std::string> Read;  // the content file and all others that it runs; empty after an error
        std::vector<Made> Makes;
        std::optional<ContentFile> Result;  // set from the file's run until its pack is built
    };
    struct Plan {
        std::vector<const ContentAsset*> Assets;
        std::vector<std::pair<std::string, std::string>> Scenes;  // name and file
        Json Result;  // what the manifest and the next run need to know of the pack
        std::set<std::string> Baked;  // further content files that went into its navigation meshes
        std::vector<std::string> Warnings;
        Json Texts = Json::Array();  // of its labels: for each, its place in the content, and its text's kind and Id
    };

    // The steps of Run, in their order.
    void RunDescriptions();
    void ListAssets();
    void AddTemplateTable();
    void AddEncryptKey();
    void ReadClientSettings();
    void BuildPacks();
    void CheckPlainFiles();
    void WriteManifest();
    void CopyPlainFiles();
    void NoteMissingPacks();
    void NoteVersionLeftOut();
    void NoteWhatNoUpdateBrings();
    void GatherWarnings();
    void Remember();

    // The parts of GatherWarnings, in Packing_Advice.cpp.
    void WarnOfUnknownLanguages();
    void WarnOfMissingTexts();
    void WarnOfUnknownTexts();
    void WarnOfMissingSounds();
    void WarnOfMissingPictures();
    void WarnOfTablesOutOfReach();
    void WarnOfUnknownSettings();
    void WarnOfUnknownVariables();
    std::map<std::string, std::set<std::int64_t>> NumbersIn(const std::vector<const ContentAsset*>& tables) const;

    void ListAssetsOf(const std::string& pack, const std::vector<ContentSource>& files);
    std::vector<const ListedClass*> ClassesMadeFrom(const ContentSource& file);
    void AddText(std::string_view pack, std::string_view path, std::string text);
    void RunDescription(const std::string& path, Description& description);
    std::vector<Made> WhatIsMade(const std::string& path, const ContentFile& file) const;
    void BuildPack(const std::string& name, Plan& plan);
    std::string KeyOf(const std::string& name, const Plan& plan, const Json& baked);
    std::string DataOf(const ContentAsset& asset, PackData& pack, Plan& plan, std::vector<std::string>& problems);
    std::string DataOf(const std::string& file, std::optional<std::size_t> item, PackData& pack, Plan& plan,
                       std::vector<std::string>& problems);
    void Forget(const std::string& file);

    const ContentAsset* Find(std::string_view path, const ListedClass& type, std::string_view fromFile) const override;
    std::string VariantWithout(const ContentAsset& asset, std::string_view fromFile) const override;
    const ContentThing* Describe(const ContentAsset& asset, ContentFile& run) const override;
    std::string BytesOf(const std::string& path) const;
    std::string VersionOfContent() const;  // empty when it has none
    std::string DigestOf(const std::string& path);
    void Report(const std::string& problem);
    // Calls `work` for all members of a map, on several threads. Its exceptions become Problems.
    template <class Map, class Work> void ForAll(Map& map, Work&& work);

    std::string m_Content, m_Output, m_KeyFile;
    Classes m_Classes;
    ContentFolder m_Folder;
    ContentRunner m_Runner;
    std::string m_Version;  // digest of this program and the classes: with another one, everything is packed anew
    Json m_Before;          // what the last run remembered; null if there was none, or if it had another m_Version
    Json m_FilesBefore;
    Json m_BuiltIn;         // the content's version, the digest of its built-in resources, and the last digest of the version before
    PackStore m_Store;

    std::map<std::string, Description> m_Descriptions;
    std::deque<ContentAsset> m_Assets;
    std::map<std::string, std::vector<const ContentAsset*>, std::less<>> m_AssetsByPath;
    std::string m_AssetsDigest;
    std::map<std::string, std::string> m_Texts;  // of assets that have no file in the content, by their ContentAsset::File
    std::map<std::string, Plan> m_Plans;  // by the pack's full name, which is empty for built-in resources

    std::mutex m_Lock;
    std::map<std::string, std::string> m_Digests;  // of content files
};
