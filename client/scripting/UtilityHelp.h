#pragma once

#include "engine/base/DateTime.h"
#include "engine/base/Json.h"
#include "engine/base/OrderedMap.h"
#include "engine/frame/Routine.h"
#include "engine/math/Color.h"
#include "engine/object/SceneObject.h"
#include "engine/script/Callback.h"

#include <functional>
#include <string>
#include <string_view>

class WebRequest;

// Small helper functions for objects, texts, time, files and web requests.
class UtilityHelp {
public:
    // --- The scene. Objects may be null everywhere. ---

    // Returns the first object with this name below the node, depth first, or nothing when there is none.
    static Transform* FindInChildren(const Transform* node, std::string_view name);
    // Returns the first object with this name below the node, depth first, or nothing when there is none.
    static SceneObject* FindObjectInChildren(const Transform* node, std::string_view name);

    // Calls the handler for the object itself, and then for everything below it. Logs an error for null.
    using EventHandler = std::function<void(SceneObject*)>;
    static void ForeachChildDo(SceneObject* object, const EventHandler& handler);
    static void SetChildrenActive(SceneObject* object, bool active);

    template <class T> static T* GetOrAddComponent(SceneObject* object) { return object ? object->GetOrAddComponent<T>() : nullptr; }

    // --- Values and texts ---

    static std::string GetMd5Hash(std::string_view text);
    static Color RGBColor(int red, int green, int blue);             // each 0 to 255
    static std::string RGB16Str(int red, int green, int blue);       // each hexadecimal, no leading zeros: "FF010" for 255, 0, 16
    // Returns the beginning of a text that fits into so many bytes of UTF-8 in any case: a third of that number, in UTF-16 code units.
    static std::string GetStringByteLenWithMaxLen(std::string_view text, int maxBytes);
    static float GetPercent(int value, int total);                   // 0 to 1
    static float GetPercent(float value, float total);
    static void Assert(bool condition);                              // throws when it doesn't hold

    // --- Time ---

    static DateTime GetLocalDTBySec(double secondsSince1970);

    // Return texts for a time span, without days and hours that are 0. For 90061 seconds, the first function returns "1d01h01m01s",
    // or "1:01:01:01" without units; the second "1d1h1m1s"; the third the same, but it also leaves out minutes and seconds that are
    // 0; the fourth only the two largest units: "1d1h", or "11" without units. Texts of the game rely on these forms.
    static std::string GetDetailTimeSringWithDHMS_colon(int seconds, bool withUnits);
    static std::string GetDetailTimeSringWithDHMS(int seconds);
    static std::string GetDetailTimeSringWithChineseDHMS(int seconds);
    static std::string GetDetailTimeSringWithHMS(int seconds, bool withUnits);

    // Read a date such as "2019-03-05" and a time such as "7:08:09", or set that time on a given day. When a text has too few or too
    // many parts, that is logged, and the result is the present time (UTC), or `day` as it was. Throw when the numbers are no date.
    static DateTime ConvertDateTime(std::string_view date, std::string_view time);
    static DateTime ConvertDateTime(DateTime day, std::string_view time);
    // Converts "3d", "2h", "15m" or "45" to seconds. Returns 0 for "--" and an empty text, and also for texts that can't be read,
    // which are logged as errors.
    static int GetPeriodSeconds(std::string_view period);

    // --- Files and web ---

    static std::string ReadAllBytes(const std::string& path);   // as UTF-8, also when a byte-order mark says that the file is UTF-16
    static std::string ReadAllBytes2(const std::string& path);  // the file's bytes, unchanged
    static bool CheckFileExists(const std::string& path);

    // Sends a form, and calls back when the answer or an error is there. Nothing is sent before the routine is started.
    using OnPostWWWFinish = Callback<void(const WebRequest&)>;
    static Routine PostWWW(std::string url, OrderedMap<std::string, Json> postData, OnPostWWWFinish onFinish);
};
