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
// Assets are made when they are first asked for, and are the same object from then on. Names are compared without
// regard to letter case; an asset answers to its own name ("Icon"), its file's name ("Icon.png") and its path.
class Pack final : public Object {
public:
    struct Contents;  // PackContents.h

    // None when the file is missing or damaged, or the same pack is open already: it would have every asset twice. A log
    // line says why.
    static Pack* Open(const std::string& file);
    static Pack* OpenBytes(std::string bytes);
    // Reads the pack on a worker thread, and opens it between two frames. The result is then the pack, or null. If
    // nobody holds the PackRead by then, the pack isn't opened.
    static std::shared_ptr<PackRead> OpenLater(const std::string& file);
    static std::shared_ptr<PackRead> OpenLater(std::shared_ptr<ReadStream> stream);

    // In the order in which they were opened.
    static const std::vector<Pack*>& All();

    // The full name it was built under, with folders, suffix and variant: the one that the manifest lists.
    const std::string& Name() const override { return m_Name; }
    void SetName(std::string name) override { m_Name = std::move(name); }

    bool HoldsScenes() const;
    std::vector<std::string> SceneNames() const;

    // One asset, of the given class or one below it if a class is given. None when there is no such asset.
    bool Contains(std::string_view name) const;
    Object* Load(std::string_view name, const ClassInfo* type = nullptr);
    template <class T> T* Load(std::string_view name) { return static_cast<T*>(Load(name, &::Class<T>::Info())); }
    // All of a class, or simply all, in pack order.
    std::vector<Object*> LoadAll(const ClassInfo* type = nullptr);

    // The same, unpacked on a worker and done between frames.
    std::shared_ptr<AssetRead> LoadLater(std::string_view name, const ClassInfo* type = nullptr);
    std::shared_ptr<AssetRead> LoadAllLater(const ClassInfo* type = nullptr);

    // Closes the pack. With its assets, references to them become missing; without, they stay usable until nothing
    // uses them and unused assets are unloaded.
    void Unload(bool assetsToo);
    static void UnloadAll(bool assetsToo);

    // Destroys every asset of packs and built-in resources that nothing needs any more: no `Use<T>` in native code, no
    // script, no stored field of a living object. What is asked for again is made anew. Done between frames.
    static std::shared_ptr<Operation> UnloadUnused();

    // The main loop's part, between frames: finishes what workers have read. When frames have a fixed time, it waits
    // for all that is under way.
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
    // Null until it is done, and when there was no sound pack.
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
    // In pack order, without those that have been destroyed since. Empty until it is done, and when there is no such asset.
    std::vector<Object*> Results() const;
    Object* Result() const;  // the first

private:
    friend class AssetReader;
    std::vector<std::shared_ptr<PackJob>> m_Jobs;
    std::vector<Use<Object>> m_Needed, m_Results;  // keeps them from being unloaded as unused before anybody has them
    mutable float m_Progress = 0;
};
