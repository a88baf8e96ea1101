#pragma once

#include "client/config/json/JsonValue.h"
#include "engine/base/AnyValue.h"
#include "engine/base/Files.h"
#include "engine/math/Vector.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/script/ScriptValue.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

class Camera;

// Small operations that scripts and native code share.
class Util {
public:
    // --- Scripts and memory ---

    using Results = std::optional<std::vector<ScriptValue>>;
    // Calls the function of a global table by its name, and returns its results. No results without scripts or such a function, or
    // after an error, which is logged.
    template <class... A> static Results CallMethod(std::string_view module, std::string_view function, const A&... values) {
        return CallMethodWith(module, function, {ScriptValue(values)...});
    }
    static Results CallMethodWith(std::string_view module, std::string_view function, const std::vector<ScriptValue>& values);
    // The same for a function with which the game begins: when it is missing, logs in which file it should be.
    template <class... A>
    static void CallNeeded(std::string_view file, std::string_view module, std::string_view function, const A&... values) {
        ReportMissing(file, module, function);
        CallMethod(module, function, values...);
    }
    static void ClearMemory();  // frees assets and script values that nothing uses any more

    // --- Folders and the device ---

    static std::string DataPath();         // the folder for downloads: writable, ends with "/"
    static std::string AppContentPath();   // folder of the packaged files, on Android their address for web requests; ends with "/"
    static std::string GetRelativePath();  // for web requests: the address of DataPath on phones, else that of the packaged files
    static int CheckRuntimeFile();         // for developers: 0, or -1 without the list of packaged files
    static bool CheckEnvironment() { return true; }
    static int ClientCode() { return 1; }
    static bool NetAvailable();                             // whether the device has a connection to the internet
    static bool IsWifi();                                   // whether the device's connection is a local network, and not a mobile one
    static std::string GetVersionCodeOrBuildNumber();       // the number of this build of the application
    static bool IsAbsoluteHttpPath(std::string_view path);  // whether it begins with "http://" or "https://", in lower case

    // --- Files and texts ---

    static std::string GetFileText(const std::string& path);
    static std::string GetFileExtName(std::string_view path);  // without the dot
    static std::string Uid(std::string_view text);             // what follows the last "_", or the whole text without one
    static void CheckAndDeleteAllFilesInDir(const std::string& folder);  // files in its subfolders stay
    static std::string md5(std::string_view text);
    static std::pair<std::string, std::int64_t> md5file(const std::string& path);  // the digest and the size of a file
    static int GetEncryptKey();  // the key for EncryptBuff
    static std::vector<std::uint8_t> EncryptBuff(std::vector<std::uint8_t> bytes, int key);  // a second call with the same key decrypts
    // Writes a JSON array with an object for each record.
    template <class T> static void ListToJsonFile(const std::vector<T>& list, const std::string& path) {
        Files::Write(path, " " + JsonValue::Write(list).WriteIndented() + "\n");
    }

    // --- Versions, times, numbers ---

    // Compares the first `parts` numbers of two versions such as "1.10.0". Returns -1, 0 or 1. When one of them ends
    // before a difference, it is the lower one. Throws for a part that is no number.
    static int VersionCompare(std::string_view a, std::string_view b, int parts);
    static std::int64_t GetTime();  // milliseconds since 1970
    // Returns a time span in its two largest units, such as "01D01H". Times of 0 and less look like "00:00:00" and "-00:00:01".
    static std::string ConvertSecondToString(int seconds, bool localized);
    // Returns the time of day that is so many seconds after midnight, in a pattern such as "{0:HH:mm:ss}".
    static std::string ConvertSecondToFormatString(std::string_view pattern, int seconds);
    static int Int(const AnyValue& value) { return ToInt32(value); }  // rounds a number, or reads a whole number from a text
    // Rounds a number, or reads a whole number from a text.
    static std::int64_t Long(const AnyValue& value) { return ToInt64(value); }
    static float Float(const AnyValue& value);  // rounded to two decimals
    static float Random(float min, float max);  // any number from min to max, not only whole ones
    static int Random(int min, int max);        // max not included

    // --- The scene. Searches return null when they find nothing. ---

    // Returns the child with this name, or what is at a path such as "Arm/Hand". Nothing when there is none.
    static SceneObject* Child(const SceneObject& object, std::string_view path) { return object.FindChild(path); }
    // Returns the object at a path that begins at the parent, such as the name of a sibling, or nothing when there is none. Throws
    // without a parent.
    static SceneObject* Peer(const SceneObject& object, std::string_view path);
    static void ClearChild(Transform* node);  // destroys all children
    static void SetLayer(SceneObject* object, int layer);  // also sets the layer of everything below the object
    // Returns the object at this path, and makes those that are missing.
    static SceneObject* GetOrCreateObjByPath(std::string_view path);
    // Returns the component of this class on an object, which gets one if it has none. A path makes the objects that are missing.
    static Component* GetOrAddComponent(SceneObject* object, const ClassInfo& type);
    // Adds a component in place of all others of its class. Null without an object.
    template <class T> static T* Add(SceneObject* object) {
        if (!object)
            return nullptr;
        for (Component* const old : object->GetComponents(Class<T>::Info()))
            Destroy(old);
        return object->AddComponent<T>();
    }
    template <class T> static T* Add(Transform& node) { return Add<T>(&node.GetSceneObject()); }
    // Returns the component of the child at this path.
    template <class T> static T* Get(const SceneObject* object, std::string_view path) {
        SceneObject* const child = object ? object->FindChild(path) : nullptr;
        return child ? child->GetComponent<T>() : nullptr;
    }
    template <class T> static T* Get(const Transform* node, std::string_view path) {
        return node ? Get<T>(&node->GetSceneObject(), path) : nullptr;
    }
    // The same, but throws MissingReference when there is no such child.
    template <class T> static T* Get(const Component& component, std::string_view path) {
        return Ref(component.GetSceneObject().FindChild(path))->template GetComponent<T>();
    }
    // Returns the object's path from its root, such as "Town/Gate/Lamp".
    static std::string GetGameObjectNodePath(const SceneObject* object);
    // Enables or disables all components of this class on the object and below it, except for those on inactive objects.
    static void SetAllSubNodeComponentsState(SceneObject* object, bool enabled, const ClassInfo& type);
    // Whether an object with this name and a collider is at this point of the screen, in pixels from the lower left, even if
    // others hide it.
    static bool TouchObjectbyName(Vector2 point, std::string_view name);
    static Camera* GetUICamera();  // the camera that draws the panels

private:
    static const Class<Util> s_Class;

    static void ReportMissing(std::string_view file, std::string_view module, std::string_view function);
};
