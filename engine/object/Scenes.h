#pragma once

#include "engine/frame/Operation.h"
#include "engine/object/SceneObject.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

// One loaded scene: its name and its roots.
class Scene {
public:
    const std::string& Name() const { return m_Name; }
    std::vector<SceneObject*> Roots() const { return {m_Roots.begin(), m_Roots.end()}; }  // a copy, as hooks may change the row

private:
    friend class SceneObject;
    friend class Scenes;
    friend class Lifecycle;

    explicit Scene(std::string name) : m_Name(std::move(name)) {}

    std::string m_Name;
    SiblingRow m_Roots;
    bool m_IsLive = false;  // its objects may be active
    bool m_IsGoing = false;
};

enum class SceneLoadMode { Replacing, Additive };

// All loaded scenes, oldest first. Scenes come from the build or from loaded packs, by name.
class Scenes {
public:
    static bool IsLoaded(std::string_view name);
    static bool CanLoad(std::string_view name);
    static Scene* Find(std::string_view name);
    static Scene* Create(std::string name);          // empty
    static Scene* Active();
    static bool SetActive(std::string_view name);    // false when it is not loaded
    static const std::vector<std::unique_ptr<Scene>>& Loaded();

    // Loads a scene beside the others. Complete two frames later at the earliest; until then IsLoaded is false. For a
    // scene that can't be loaded, returns null and logs an error. A load can't be cancelled.
    static std::shared_ptr<Operation> LoadAdditive(std::string_view name);

    // Replaces all loaded scenes after the present frame. The new scene's objects are made first: if that fails, the
    // old scenes stay. Then the old objects are destroyed, and then the hooks of the new ones run.
    static bool Replace(std::string_view name);
    static std::shared_ptr<Operation> ReplaceLater(std::string_view name);

    // The scene's objects are destroyed, with all hooks, when this returns.
    static bool Unload(std::string_view name);

    // Called with the scene and the mode after its enabled hooks.
    using LoadedListener = void (*)(Scene&, SceneLoadMode);
    static void AddLoadedListener(LoadedListener listener);

    // Where scenes come from: whoever can build one by name. Set by the packs.
    class Source {
    public:
        virtual ~Source() = default;
        virtual bool Has(std::string_view name) = 0;
        // Makes the scene's objects as roots of `into`, fields filled and no hook run. Throws when its data is bad.
        virtual void Build(std::string_view name, Scene& into) = 0;
        // Starts to read the scene's data in the background, for loads that can wait. Null: there is nothing to wait for.
        virtual std::shared_ptr<Operation> ReadAhead(std::string_view) { return nullptr; }
    };
    static void SetSource(Source* source);

    // Objects that outlive scene loads; none of the scenes above.
    static Scene& Kept();

    // The main loop's part.
    static void RunReplacingLoads();     // between frames
    static void CompleteAdditiveLoads(); // at the head of the updates
    static void ReportLoads();           // their operations read as done
    static void UnloadAll();             // at the end of the run, kept objects too

private:
    using Loads = std::vector<std::shared_ptr<class SceneLoad>>;
    static std::shared_ptr<SceneLoad> TakeReady(Loads& loads);
    static void Build(SceneLoad& load);
    static void Join(std::unique_ptr<Scene> joining, SceneLoadMode mode);
    static void Clear(Scene& scene);
    static void Unload(Scene& scene);
};
