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

    // Calls the scripts' "module.function". No results without scripts or such a function, or after an error, which is
    // logged.
    using Results = std::optional<std::vector<ScriptValue>>;
    template <class... A> static Results CallMethod(std::string_view module, std::string_view function, const A&... values) {
        return CallMethodWith(module, function, {ScriptValue(values)...});
    }
    static Results CallMethodWith(std::string_view module, std::string_view function, const std::vector<ScriptValue>& values);
    // For those with which the game begins: the log says when their file lacks one.
    template <class... A>
    static void CallNeeded(std::string_view file, std::string_view module, std::string_view function, const A&... values) {
        ReportMissing(file, module, function);
        CallMethod(module, function, values...);
    }
    static void ClearMemory();

    // --- Folders and the device ---

    static std::string DataPath();         // writable; ends with "/", as the next one does
    static std::string AppContentPath();   // what came with the application
    static std::string GetRelativePath();  // what web requests put in front of a downloaded or packaged file
    static int CheckRuntimeFile();         // for developers: 0, or -1 without the list of packaged files
    static bool CheckEnvironment() { return true; }
    static int ClientCode() { return 1; }
    static bool NetAvailable();
    static bool IsWifi();
    static std::string GetVersionCodeOrBuildNumber();
    static bool IsAbsoluteHttpPath(std::string_view path);  // in small letters

    // --- Files and texts ---

    static std::string GetFileText(const std::string& path);
    static std::string GetFileExtName(std::string_view path);  // without the dot
    static std::string Uid(std::string_view text);             // behind the last "_"
    static void CheckAndDeleteAllFilesInDir(const std::string& folder);  // those in its folders stay
    static std::string md5(std::string_view text);
    static std::pair<std::string, std::int64_t> md5file(const std::string& path);  // with its size
    static int GetEncryptKey();  // the scripts' own, for what they hide with EncryptBuff
    static std::vector<std::uint8_t> EncryptBuff(std::vector<std::uint8_t> bytes, int key);  // twice gives them back
    // As an array of records.
    template <class T> static void ListToJsonFile(const std::vector<T>& list, const std::string& path) {
        Files::Write(path, " " + JsonValue::Write(list).WriteIndented() + "\n");
    }

    // --- Versions, times, numbers ---

    // -1, 0 or 1 by the first `parts` numbers of "1.10.0". A text that has none left then counts as lower.
    static int VersionCompare(std::string_view a, std::string_view b, int parts);
    static std::int64_t GetTime();  // milliseconds since 1970
    // The two largest units, "01D01H"; 0 and less as "00:00:00".
    static std::string ConvertSecondToString(int seconds, bool localized);
    // The time of day in a pattern like "{0:HH:mm:ss}".
    static std::string ConvertSecondToFormatString(std::string_view pattern, int seconds);
    static int Int(const AnyValue& value) { return ToInt32(value); }
    static std::int64_t Long(const AnyValue& value) { return ToInt64(value); }
    static float Float(const AnyValue& value);  // two decimals
    static float Random(float min, float max);  // both included
    static int Random(int min, int max);        // max not included

    // --- The scene. Searches give none when there is no such thing. ---

    static SceneObject* Child(const SceneObject& object, std::string_view path) { return object.FindChild(path); }
    static SceneObject* Peer(const SceneObject& object, std::string_view path);  // beside it
    static void ClearChild(Transform* node);
    static void SetLayer(SceneObject* object, int layer);  // of everything below it too
    static SceneObject* GetOrCreateObjByPath(std::string_view path);
    static Component* GetOrAddComponent(SceneObject* object, const ClassInfo& type);
    // A new one in place of all that the object has. None on no object.
    template <class T> static T* Add(SceneObject* object) {
        if (!object)
            return nullptr;
        for (Component* const old : object->GetComponents(Class<T>::Info()))
            Destroy(old);
        return object->AddComponent<T>();
    }
    template <class T> static T* Add(Transform& node) { return Add<T>(&node.GetSceneObject()); }
    // Of the child at this path.
    template <class T> static T* Get(const SceneObject* object, std::string_view path) {
        SceneObject* const child = object ? object->FindChild(path) : nullptr;
        return child ? child->GetComponent<T>() : nullptr;
    }
    template <class T> static T* Get(const Transform* node, std::string_view path) {
        return node ? Get<T>(&node->GetSceneObject(), path) : nullptr;
    }
    // The child has to be there.
    template <class T> static T* Get(const Component& component, std::string_view path) {
        return Ref(component.GetSceneObject().FindChild(path))->template GetComponent<T>();
    }
    static std::string GetGameObjectNodePath(const SceneObject* object);
    static void SetAllSubNodeComponentsState(SceneObject* object, bool enabled, const ClassInfo& type);
    // Whether something of this name lies anywhere under the screen point.
    static bool TouchObjectbyName(Vector2 point, std::string_view name);
    static Camera* GetUICamera();

private:
    static const Class<Util> s_Class;

    static void ReportMissing(std::string_view file, std::string_view module, std::string_view function);
};
