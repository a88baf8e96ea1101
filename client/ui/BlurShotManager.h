#pragma once

#include "engine/draw/Material.h"
#include "engine/draw/RenderTexture.h"

#include <memory>

class SceneObject;
template <class T> class Class;

// A blurred picture of the screen as the background of a panel. A snapshot draws the scene and the user interface once more, into a
// small picture, and blurs that in several passes. Showing it costs only one image.
//
//     BlurShotManager.Lua_Snapshot()
//     BlurShotManager.Lua_Mount(panel, 0)
//     ...
//     BlurShotManager.Lua_Remove()
class BlurShotManager {
public:
    struct BlurOptions {
        int DownSampleNum = 2;     // how many times the screen's size is halved for the picture
        float BlurSpreadSize = 0;  // added to the distance between the blur's samples, in pixels of the screen
        int BlurIterations = 2;    // up to 100

        static const BlurOptions Default;
    };

    static const std::shared_ptr<BlurShotManager>& Instance();

    // Takes a blurred picture of what the main camera shows, with the user interface over it.
    void Snapshot() { Snapshot(BlurOptions::Default); }
    void Snapshot(const BlurOptions& options);
    // Shows the snapshot behind the target's children. Does nothing without a snapshot, or when the target shows one already.
    void Mount(SceneObject* target, float z);
    // Removes the snapshot, and the picture of it that was mounted last. Earlier pictures stay until their targets are destroyed.
    void Remove(int unused = 0);

    static void Lua_Snapshot() { Instance()->Snapshot(); }  // takes a blurred picture of the screen
    // The numbers say how often the picture's size is halved, how many pixels of the screen are added between the blur's samples, and how
    // many passes there are.
    static void Lua_Snapshot(int downSampleNum, float spread, int iterations) { Instance()->Snapshot({downSampleNum, spread, iterations}); }
    // Shows the snapshot behind the target's children. Does nothing without a snapshot, or when the target shows one already.
    static void Lua_Mount(SceneObject* target, float z) { Instance()->Mount(target, z); }
    static void Lua_Remove() { Instance()->Remove(); }  // removes the snapshot, and the picture of it that was mounted last

private:
    static const Class<BlurShotManager> s_Class;

    void CaptureScreen();
    void BlurTexture(RenderTexture& source);
    Material& GetBlurMaterial();
    Shader* GetBlurShader();
    static const SceneObject* GetShotPrefab();
    static void FitToWideScreen(SceneObject& picture);
    void ForgetShotTexture();
    void DestroyShotObject();

    static inline std::shared_ptr<BlurShotManager> s_Instance;
    static inline Use<SceneObject> s_ShotPrefab;

    BlurOptions m_Options;
    Use<Shader> m_BlurShader;
    Use<Material> m_BlurMaterial;
    Use<RenderTexture> m_ShotTexture;
    Ref<SceneObject> m_ShotObject;
};

inline constexpr BlurShotManager::BlurOptions BlurShotManager::BlurOptions::Default{};
