#pragma once

#include "engine/draw/Material.h"
#include "engine/object/Behaviour.h"
#include "engine/script/Callback.h"

#include <map>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <utility>

class Camera;
class Image;
class SceneObject;
class Sprite;
class Texture2D;
struct Rect;

// What screens and scripts do with pictures. One of the picture tables is named by its kind, a UIConfigTypeEnum, and its id.
// It comes when its pack is loaded; of several for the same image or button, the last one that was asked for is shown.
class UITools final : public Behaviour {
public:
    using Path = std::optional<std::string_view>;

    static void SetImageSprite(Image* image, int type, int id) { SetImageSpriteWithCallback(image, type, id, {}); }
    // Of the object itself, or of the one at a path below it.
    static void SetImageSpriteGo(SceneObject* object, int type, int id, int unused, Path childPath);
    static void SetImageSpriteWithCallback(Image* image, int type, int id, Callback<void()> callback);
    // Gets none when the pack doesn't have it, and no call when the table doesn't. Without unloadAssets, what was loaded from
    // the pack outlives it.
    static void LoadSpriteAsync(int type, int id, const Callback<void(Sprite*)>& callback, bool unloadAssets = true);

    enum class ButtonSpriteState : int { Highlighted = 0, Pressed = 1, Disabled = 2 };
    static void SetButtonSpriteState(SceneObject* object, int type, int id, int state);

    // Whether it is gray now.
    static bool SetGrayImageType(Image* image, bool gray);
    static void SetGrayImageGo(SceneObject* object, bool gray, Path childPath);
    // Shows the sprite for a disabled button, or the one that it had at first.
    static void SetButtonGray(SceneObject* object, bool gray);

    // --- Objects of a screen. None when there is no such thing. ---

    // Below the parent, inactive ones too; without a parent, what is active anywhere.
    static SceneObject* GetObjByFindChild(Transform* parent, std::string_view path);
    static SceneObject* GetObjByFindChild(Transform* parent, std::string_view path, bool active);  // and switches it
    static Component* GetComponentByFindChild(Transform* parent, std::string_view path, std::string_view typeName);
    static Component* GetComponentInChildren(SceneObject* object, const ClassInfo& type);
    static void SetImagesColorInChildren(SceneObject* object, float red, float green, float blue, float alpha);
    static void SetRectSize(SceneObject* object, float width, float height);

    // --- The whole interface ---

    // An error, as EnableUIEvent is, where the first scene brought an EventSystem of its own: only the one that the game makes
    // can be switched.
    static void HideAllUI(bool hide);
    static bool IsAllUIHidden();
    static void SetEnableUIEvent(bool enabled);  // whether it can be touched
    // For the launcher, whatever the two above said, in any scene.
    static void ShowAllUI();
    // While the program asks the player something, screens are seen and heard, whatever the two above say meanwhile.
    static void BeginQuestion();
    static void EndQuestion();
    static inline bool IsPassedEvent = false;    // the present click came through another control

    // What a part of the screen shows, or what a camera sees in a picture of that size; also written to "ScreenShot.png" where
    // the program keeps its files. In pixels, from the bottom left.
    static Texture2D* CaptureScreen(const Rect& rect);
    static Texture2D* CaptureScreen(Camera& camera, const Rect& rect);

    // Adds the names of used sprites to the report in the working directory, if there is one.
    static void OutputUsedSprites();

private:
    static const Class<UITools> s_Class;

    static inline int s_Questions = 0;
    static inline bool s_IsSeenAfter = true, s_IsHeardAfter = true;  // the last question

    using ImageData = std::pair<int, int>;    // kind and id
    using ButtonState = std::pair<int, int>;  // the button's identity, and which of its sprites
    // Whether it is this picture that the target still waits for. Then it waits no more.
    template <class K> static bool Arrives(std::map<K, ImageData>& pending, const K& target, const ImageData& picture);

    static inline std::map<int, ImageData> s_PendingImages;  // by the image's identity
    static inline std::map<ButtonState, ImageData> s_PendingButtons;
    static inline std::set<std::string> s_UsedSprites;  // names
    static inline Use<Material> s_GrayMaterial;
};
