#pragma once

#include "engine/frame/Operation.h"
#include "engine/object/Class.h"
#include "engine/object/Object.h"
#include "engine/object/Ref.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

class AssetRead;
class PackFile;
class PackRead;
class ReadStream;
struct PackJob;

// One open resource pack: assets by path, name and type, and scenes that can be loaded by name while it is open.
//
// Assets are made when they are first asked for, and are the same object until they are destroyed. Names are compared
// without regard to letter case; an asset answers to its own name ("Icon"), its file's name ("Icon.png") and its path.
class Pack final : public Object {
public:
    struct Contents;  // PackContents.h

    // Returns null, and logs why, when the file is missing or damaged, or when the same pack is open already: each of
    // its assets could then exist twice.
    static Pack* Open(const std::string& file);
    static Pack* OpenBytes(std::string bytes);
    // Reads the pack on a worker thread, and opens it between two frames. The result is then the pack, or null. If
    // nobody holds the PackRead by then, the pack isn't opened.
    static std::shared_ptr<PackRead> OpenLater(const std::string& file);
    static std::shared_ptr<PackRead> OpenLater(std::shared_ptr<ReadStream> stream);

    // In the order in which they were opened.
    static const std::vector<Pack*>& All();

    // The full name that the pack was built with, including ending and variant, as in the manifest.
    const std::string& Name() const override { return m_Name; }
    void SetName(std::string name) override { m_Name = std::move(name); }

    bool HoldsScenes() const;
    std::vector<std::string> SceneNames() const;

    bool Contains(std::string_view name) const;
    // Returns the asset with this name; with `type`, only one of this class or a class derived from it. Null when there
    // is no such asset, or when it can't be read.
    Object* Load(std::string_view name, const ClassInfo* type = nullptr);
    template <class T> T* Load(std::string_view name) { return static_cast<T*>(Load(name, &::Class<T>::Info())); }
    // Returns all assets of a class, or all assets of the pack, in the order in which the pack has them.
    std::vector<Object*> LoadAll(const ClassInfo* type = nullptr);

    // Do the same as Load and LoadAll, but unpack the assets on worker threads, and make them between frames.
    std::shared_ptr<AssetRead> LoadLater(std::string_view name, const ClassInfo* type = nullptr);
    std::shared_ptr<AssetRead> LoadAllLater(const ClassInfo* type = nullptr);

    // Closes the pack. With `assetsToo`, its assets are destroyed; without, they stay usable until nothing uses them
    // and unused assets are unloaded.
    void Unload(bool assetsToo);
    static void UnloadAll(bool assetsToo);

    // Destroys every asset of packs and built-in resources, except settings (SettingsAsset), that nothing needs any more:
    // no `Use<T>` in native code, no script, no stored field of a living object. What is asked for again is made anew.
    // Done between frames.
    static std::shared_ptr<Operation> UnloadUnused();

    // Called by the main loop between frames: makes the packs and assets that workers have read. When frames have a
    // fixed time, waits for all reads that are under way.
    static void FinishReads();
    static void DropReads();  // at the end of the program

private:
    friend class AssetReader;
    friend class Resources;
    friend class PackScenes;

    static const ::Class<Pack> s_Class;

    explicit Pack(std::shared_ptr<PackFile> file);
    ~Pack() override;
    static Pack* OpenBuiltIn(const std::string& file);
    static Pack* Enlist(const std::string& what, std::shared_ptr<PackFile> file);
    static std::shared_ptr<PackRead> OpenLater(std::string what, std::function<std::shared_ptr<ReadStream>()> openStream);

    std::string m_Name;
    std::unique_ptr<Contents> m_Contents;
};

// A pack that is being opened.
class PackRead final : public Operation {
public:
    bool IsDone() const override;
    float Progress() const override;
    // Null until the pack is open, when it can't be opened, and when it has been closed again.
    Pack* Result() const { return m_Result.Get(); }

private:
    friend class Pack;
    std::shared_ptr<PackJob> m_Job;
    Ref<Pack> m_Result;
};

// Assets that are being read, with all that they refer to.
class AssetRead final : public Operation {
public:
    bool IsDone() const override;
    float Progress() const override;
    // Returns the assets in the order in which the pack has them, without those that can't be read or have been destroyed
    // since. Empty until all are read, and when there is no such asset.
    std::vector<Object*> Results() const;

private:
    friend class AssetReader;
    std::vector<std::shared_ptr<PackJob>> m_Jobs;
    std::vector<Use<Object>> m_Needed, m_Results;  // keep the assets from being unloaded as unused before the caller has them
    mutable float m_Progress = 0;
};
