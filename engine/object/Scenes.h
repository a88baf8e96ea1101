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

// All loaded scenes, oldest first. They are loaded by name, from the built-in resources or from open packs.
class Scenes {
public:
    static bool IsLoaded(std::string_view name);
    static bool CanLoad(std::string_view name);
    static Scene* Find(std::string_view name);
    static Scene* Create(std::string name);          // empty
    static Scene* Active();
    static bool SetActive(std::string_view name);    // false when it is not loaded
    static const std::vector<std::unique_ptr<Scene>>& Loaded();

    // Loads a scene beside the others. This takes two frames or more; until then IsLoaded is false. When CanLoad is
    // false, returns null and logs an error. When the scene's data is damaged, the operation ends, but the scene isn't
    // loaded. A load can't be cancelled.
    static std::shared_ptr<Operation> LoadAdditive(std::string_view name);

    // Replace all loaded scenes by one: Replace after the present frame, ReplaceLater one frame later or, if that takes
    // longer, when the scene's assets have been read in the background. The new scene's objects are made first: if that
    // fails, the old scenes stay. Then the old objects are destroyed, and then the hooks of the new ones run. When
    // CanLoad is false, they return false or null.
    static bool Replace(std::string_view name);
    static std::shared_ptr<Operation> ReplaceLater(std::string_view name);

    // Runs the last hooks of the scene's objects, and destroys them, before it returns. False when no such scene is loaded.
    static bool Unload(std::string_view name);

    // Called after a scene was loaded and the OnEnabled hooks of its objects have run.
    using LoadedListener = void (*)(Scene&, SceneLoadMode);
    static void AddLoadedListener(LoadedListener listener);

    // Builds scenes by name. Implemented by the packs.
    class Source {
    public:
        virtual ~Source() = default;
        virtual bool Has(std::string_view name) = 0;
        // Makes the scene's objects as roots of `into`, fields filled and no hook run. Throws when its data is bad.
        virtual void Build(std::string_view name, Scene& into) = 0;
        // Starts to read the scene's assets in the background, for loads that can wait. Null: there is nothing to wait for.
        virtual std::shared_ptr<Operation> ReadAhead(std::string_view) { return nullptr; }
    };
    static void SetSource(Source* source);

    // Holds the objects that are kept across scene loads. Loaded, Find and Active never return this scene.
    static Scene& Kept();

    // For the main loop.
    static void RunReplacingLoads();     // between frames
    static void CompleteAdditiveLoads(); // right before Passes::Updates
    static void ReportLoads();           // sets the operations of completed loads to done
    static void UnloadAll();             // at the end of the program; also destroys the objects that are kept across loads

private:
    using Loads = std::vector<std::shared_ptr<class SceneLoad>>;
    static std::shared_ptr<SceneLoad> TakeReady(Loads& loads);
    static void Build(SceneLoad& load);
    static void Join(std::unique_ptr<Scene> joining, SceneLoadMode mode);
    static void Clear(Scene& scene);
    static void Unload(Scene& scene);
};
