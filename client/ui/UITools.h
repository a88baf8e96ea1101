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

class Image;
class SceneObject;
class Sprite;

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

    // Adds the names of used sprites to the report in the working directory, if there is one.
    static void OutputUsedSprites();

private:
    static const Class<UITools> s_Class;

    using ImageData = std::pair<int, int>;    // kind and id
    using ButtonState = std::pair<int, int>;  // the button's identity, and which of its sprites
    // Whether it is this picture that the target still waits for. Then it waits no more.
    template <class K> static bool Arrives(std::map<K, ImageData>& pending, const K& target, const ImageData& picture);

    static inline std::map<int, ImageData> s_PendingImages;  // by the image's identity
    static inline std::map<ButtonState, ImageData> s_PendingButtons;
    static inline std::set<std::string> s_UsedSprites;  // names
    static inline Use<Material> s_GrayMaterial;
};
