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

// Functions for screens and scripts, most of them for pictures. A picture is known by its kind, a UIConfigTypeEnum, and its id in the
// picture table of that kind. It appears once its pack is loaded; of several that were requested for the same image, or the same state
// of a button, only the last one is shown.
class UITools final : public Behaviour {
public:
    using Path = std::optional<std::string_view>;

    static void SetImageSprite(Image* image, int type, int id) { SetImageSpriteWithCallback(image, type, id, {}); }
    // Sets the picture of the object's own Image or, with a path, of the Image at that path below the object.
    static void SetImageSpriteGo(SceneObject* object, int type, int id, int unused, Path childPath);
    // Shows a picture in this image, and calls the function as soon as it is there.
    static void SetImageSpriteWithCallback(Image* image, int type, int id, Callback<void()> callback);
    // The callback gets nothing when the pack doesn't have the picture. When the table doesn't have it, there is no call. With
    // unloadAssets = false, what was loaded from the pack stays in memory when the pack is unloaded.
    static void LoadSpriteAsync(int type, int id, const Callback<void(Sprite*)>& callback, bool unloadAssets = true);

    enum class ButtonSpriteState : int { Highlighted = 0, Pressed = 1, Disabled = 2 };
    // Sets the picture for a state of the button on this object: 0 highlighted, 1 pressed, 2 disabled. The button needs the
    // Transition SpriteSwap.
    static void SetButtonSpriteState(SceneObject* object, int type, int id, int state);

    // Returns whether the image is gray now.
    static bool SetGrayImageType(Image* image, bool gray);
    // Makes the object's own Image gray or, with a path, the Image at that path below the object; or restores its colours.
    static void SetGrayImageGo(SceneObject* object, bool gray, Path childPath);
    // Shows the button's sprite for the disabled state or, without `gray`, the sprite that the button had before the first such call.
    static void SetButtonGray(SceneObject* object, bool gray);

    // --- Objects of a screen. The functions that find something return null when it doesn't exist. ---

    // Finds the object at a path below the parent, also an inactive one; without a parent, an active one in any scene.
    static SceneObject* GetObjByFindChild(Transform* parent, std::string_view path);
    static SceneObject* GetObjByFindChild(Transform* parent, std::string_view path, bool active);  // finds the object, and calls SetActive
    // Returns the component of this class on the object at a path below the parent, or nothing.
    static Component* GetComponentByFindChild(Transform* parent, std::string_view path, std::string_view typeName);
    // Returns the first component of this class on the object or below it, or nothing. Inactive objects don't count.
    static Component* GetComponentInChildren(SceneObject* object, const ClassInfo& type);
    // Colours all images on the object and below it, except for those on inactive objects.
    static void SetImagesColorInChildren(SceneObject* object, float red, float green, float blue, float alpha);
    static void SetRectSize(SceneObject* object, float width, float height);

    // --- The whole interface ---

    // Hides the user interface, which then can't be touched either, or shows it again. While a scene's own EventSystem is used, the
    // interface is still hidden or shown, but then an error is raised, as by EnableUIEvent: only the game's own can be disabled.
    static void HideAllUI(bool hide);
    static bool IsAllUIHidden();
    static void SetEnableUIEvent(bool enabled);  // whether the user interface can be touched
    // For the launcher: undoes HideAllUI and SetEnableUIEvent, and works in any scene.
    static void ShowAllUI();
    // Between these two calls, the program asks the player something: the user interface can be seen and touched, whatever HideAllUI
    // and SetEnableUIEvent say. What they say meanwhile holds afterwards.
    static void BeginQuestion();
    static void EndQuestion();
    static inline bool IsPassedEvent = false;  // true while an EventPass passes on a click

    // Returns a picture of this part of the screen, or of what the camera sees, and writes it to "ScreenShot.png" in the writable
    // storage. The rectangle is in pixels, from the bottom left. A camera draws a picture of the rectangle's size, so x and y should be
    // 0 then.
    static Texture2D* CaptureScreen(const Rect& rect);
    static Texture2D* CaptureScreen(Camera& camera, const Rect& rect);

    // Adds to "usedSprites.html" in the working directory the names of all sprites that UITools has loaded and set, except for names
    // that the file has already. If there is no such file, nothing is written.
    static void OutputUsedSprites();

private:
    static const Class<UITools> s_Class;

    static inline int s_Questions = 0;
    static inline bool s_IsSeenAfter = true, s_IsHeardAfter = true;  // the interface can be seen, and touched, after the last question

    using ImageData = std::pair<int, int>;  // kind and id
    using ButtonState = std::pair<int, int>;  // the button's Id, and which of its sprites
    // Returns whether the target still waits for this picture, and if so, ends its wait.
    template <class K> static bool Arrives(std::map<K, ImageData>& pending, const K& target, const ImageData& picture);

    static inline std::map<int, ImageData> s_PendingImages;  // by the image's Id
    static inline std::map<ButtonState, ImageData> s_PendingButtons;
    static inline std::set<std::string> s_UsedSprites;  // names
    static inline Use<Material> s_GrayMaterial;
};
