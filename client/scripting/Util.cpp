/*
 * Binds static helpers for script calls, folders, files, versions, time spans and the scene to a
 * script class, in the table at the end. Control runs both ways: scripts reach native functions
 * through that table, and native code reaches script functions by name through CallMethodWith. The
 * helpers keep no state of their own. In the table, a path to a file or folder on disk goes
 * through Folders before it reaches the helper, while native callers hand theirs over directly.
 */
#include "client/scripting/Util.h"

#include "client/assets/AssetBundleMD5.h"
#include "client/assets/EncryptKeyConfig.h"
#include "client/assets/MD5Job.h"
#include "client/assets/texts/LanguageService.h"
#include "client/assets/texts/TextIds.h"
#include "client/config/VersionText.h"
#include "client/framework/AppConst.h"
#include "client/scripting/LuaManager.h"
#include "client/scripting/UtilityHelp.h"
#include "client/ui/panels/PanelManager.h"
#include "engine/base/DateTime.h"
#include "engine/base/Format.h"
#include "engine/base/Random.h"
#include "engine/base/Text.h"
#include "engine/codec/Mask.h"
#include "engine/device/Device.h"
#include "engine/device/Folders.h"
#include "engine/device/OpenAddress.h"
#include "engine/draw/Camera.h"
#include "engine/frame/WallClock.h"
#include "engine/log/Log.h"
#include "engine/object/Class.h"
#include "engine/pack/Pack.h"
#include "engine/pack/TextAsset.h"
#include "engine/physics/Physics.h"
#include "engine/script/ScriptState.h"

#include <algorithm>
#include <cmath>

// --- Scripts and memory ---

Util::Results Util::CallMethodWith(std::string_view module, std::string_view function, const std::vector<ScriptValue>& values) {
    auto* const scripts = LuaManager::Instance();
    return scripts ? scripts->CallFunction(std::string(module) + "." + std::string(function), values) : std::nullopt;
}

void Util::ReportMissing(std::string_view file, std::string_view module, std::string_view function) {
    using Kind = ScriptValue::Kind;
    // Looking up a name may run a script's metamethods, which may end all scripts.
    const auto kindOf = [](std::string_view name) {
        // Fetched anew for each lookup, because a pointer kept from an earlier one could belong to
        // a state that has ended since. Without a state, a name counts as Nil.
        ScriptState* const state = ScriptState::Current();
        return state ? state->Find(name).GetKind() : Kind::Nil;
    };
    const std::string name = std::string(module) + "." + std::string(function);
    // The lookup has to come before the check for a state: if the lookup itself ended the scripts,
    // its Nil says nothing about the function, and no error is logged.
    if (kindOf(name) == Kind::Function || !ScriptState::Current())
        return;
    // A second lookup, of the table alone, picks the message: either the table exists and lacks
    // the function, or the table itself is missing.
    Log::Error(Format(
        kindOf(module) == Kind::Table ? "{0} has no function {1}, with which the game begins."
                                      : "There is no {1}, with which the game begins: {0} hasn't made it, or no script requires that file.",
        file, name));
}

void Util::ClearMemory() {
    Pack::UnloadUnused();  // runs between frames, after LuaGC: then the scripts' garbage keeps no assets
    if (auto* const scripts = LuaManager::Instance())
        scripts->LuaGC();
}

// --- Folders and the device ---

// Set before main() runs: web requests use this folder, too.
[[maybe_unused]] static const bool s_DownloadsAreNamed = (Folders::SetDownloadsName(ToLower(AppConst::AppName)), true);

// In the editor on macOS, the folder lies beside the data folder. Elsewhere it is the engine's
// downloads folder. Both results end with "/", so callers can append a file name directly.
std::string Util::DataPath() {
    const DeviceProfile& device = Device::Profile();
    if (device.IsEditor && device.Kind == Platform::MacOs)
        return Files::FolderOf(Folders::Data()) + "/" + ToLower(AppConst::AppName) + "/";
    return Folders::Downloads() + "/";
}

// On Android the packaged files are entries inside the application's archive. The part before "!"
// names the archive and the part after it the folder within, so the result suits web requests but
// not ordinary file functions.
std::string Util::AppContentPath() {
    if (Device::Profile().Kind == Platform::Android)
        return "jar:file://" + Folders::Data() + "!/assets/";
    return Folders::Packaged() + "/";
}

// The editor counts as no phone, even if its profile names a phone platform, and so gets the
// packaged files. DataPath already ends with "/", while the packaged folder needs one added.
std::string Util::GetRelativePath() {
    const DeviceProfile& device = Device::Profile();
    const bool isPhone = device.Kind == Platform::Android || device.Kind == Platform::IPhone;
    return isPhone && !device.IsEditor ? "file:///" + DataPath() : "file://" + Folders::Packaged() + "/";
}

// Outside the editor the result is 0 without a look at the disk, because the first condition
// already fails.
int Util::CheckRuntimeFile() { return Device::Profile().IsEditor && !Files::Exists(Folders::Packaged() + "/files.txt") ? -1 : 0; }

bool Util::NetAvailable() { return Device::IsReachable(); }
bool Util::IsWifi() { return Device::Profile().Network == Reachability::Local; }
std::string Util::GetVersionCodeOrBuildNumber() { return ToText(Device::Profile().VersionCode); }

bool Util::IsAbsoluteHttpPath(std::string_view path) { return path.starts_with("http://") || path.starts_with("https://"); }

// --- Files and texts ---

std::string Util::GetFileText(const std::string& path) { return Files::ReadText(path); }

// Takes what follows the last dot: "ui/main.tar.gz" gives "gz". Without a dot, or with nothing
// after it, the result is empty.
std::string Util::GetFileExtName(std::string_view path) {
    const auto dot = path.rfind('.');
    return dot == path.npos ? std::string() : std::string(path.substr(dot + 1));
}

// Without a "_", rfind returns npos, and adding 1 wraps it to 0, so substr keeps the whole text.
// "item_12_7" gives "7", and a text that ends with "_" gives an empty one.
std::string Util::Uid(std::string_view text) { return std::string(text.substr(text.rfind('_') + 1)); }

void Util::CheckAndDeleteAllFilesInDir(const std::string& folder) {
    if (Files::FolderExists(folder))
        for (const std::string& file : Files::List(folder))
            Files::Delete(file);
}

std::string Util::md5(std::string_view text) { return MD5Job::Md5Sum(text); }

std::pair<std::string, std::int64_t> Util::md5file(const std::string& path) {
    return {MD5Job::GenerateFileMD5Cached(path), AssetBundleMD5::GetFileSize(path)};
}

int Util::GetEncryptKey() { return EncryptKeyConfig::Instance().GetKey(); }

// The bytes arrive by value, so Mask changes this copy in place, and the caller's vector keeps its
// content unless it was moved in.
std::vector<std::uint8_t> Util::EncryptBuff(std::vector<std::uint8_t> bytes, int key) {
    Mask(bytes.data(), bytes.size(), key);
    return bytes;
}

// --- Versions, times, numbers ---

int Util::VersionCompare(std::string_view a, std::string_view b, int parts) { return CompareVersions(a, b, parts); }

std::int64_t Util::GetTime() { return static_cast<std::int64_t>(WallClock::UnixMilliseconds()); }

std::string Util::ConvertSecondToString(int seconds, bool localized) {
    // Must stay sorted from the largest unit to the smallest: the search below takes the first
    // unit that fits, and the second half of the text comes from the entry after it.
    static constexpr struct {
        int Seconds;
        const char* Word;
        int TextId;
    } Units[] = {{86400, "D", InterfaceTextId::Days},
                 {3600, "H", InterfaceTextId::Hours},
                 {60, "M", InterfaceTextId::Minutes},
                 {1, "S", InterfaceTextId::Seconds}};
    const auto wordOf = [localized](const auto& unit) -> std::string {
        return localized ? LanguageService::Instance()->GetFromFile(TextType::INTERFACE, unit.TextId) : unit.Word;
    };
    // Handled apart, as the search below needs at least one second to stop inside the table. A
    // span of -90061 gives "-1.01:01:01", with the days before the dot.
    if (seconds <= 0) {
        // Widened before the sign changes, because the lowest int has no positive counterpart in
        // 32 bits.
        const std::int64_t left = -std::int64_t(seconds);
        const std::string days = left < 86400 ? "" : ToText(left / 86400) + ".";
        return Format("{0}{1}{2:00}:{3:00}:{4:00}", left ? "-" : "", days, left / 3600 % 24, left / 60 % 60, left % 60);
    }
    const auto* unit = Units;
    while (seconds < unit->Seconds)
        ++unit;
    // Smaller units are cut off, not rounded: 90061 seconds give "01D", and the remaining 3661
    // give "01H", so a minute and a second are dropped.
    std::string text = Format("{0:00}{1}", seconds / unit->Seconds, wordOf(*unit));
    // Seconds are the last entry, so this check also keeps unit[1] inside the table. 59 gives just
    // "59S", while 60 gives "01M00S".
    if (unit->Seconds > 1)
        text += Format("{0:00}{1}", seconds % unit->Seconds / unit[1].Seconds, wordOf(unit[1]));
    return text;
}

std::string Util::ConvertSecondToFormatString(std::string_view pattern, int seconds) {
    // Whole days are dropped first: 90061 leaves 3661, which the pattern "{0:HH:mm:ss}" shows as
    // "01:01:01". The date part of the value has no meaning, so patterns should use the time
    // alone.
    return Format(pattern, DateTime(seconds % 86400 * DateTime::TicksPerSecond));
}

float Util::Float(const AnyValue& value) {
    // The value is narrowed to float before rounding, which can decide a close case: 2.675 becomes
    // slightly less than that and gives 2.67. An exact half such as 0.125 becomes 12.5, then 12,
    // and gives 0.12.
    const double number = static_cast<float>(ToDouble(value));
    return static_cast<float>(std::nearbyint(number * 100) / 100);  // a half goes to the even neighbour
}

float Util::Random(float min, float max) { return ::Random::Float(min, max); }
int Util::Random(int min, int max) { return ::Random::Integer(min, max); }

// --- The scene ---

SceneObject* Util::Peer(const SceneObject& object, std::string_view path) {
    if (!object.Parent())
        ThrowMissingReference();
    return object.Parent()->FindChild(path);
}

void Util::ClearChild(Transform* node) {
    // Runs from the last child to the first, so the indices still to come stay valid even if a
    // child leaves the list when it is destroyed. A null node counts as having no children.
    for (int i = node ? node->ChildCount() : 0; i-- > 0;)
        Destroy(&node->Child(i)->GetSceneObject());
}

void Util::SetLayer(SceneObject* object, int layer) {
    if (object)
        object->SetLayerOfTree(layer);
}

SceneObject* Util::GetOrCreateObjByPath(std::string_view path) {
    SceneObject* object = nullptr;
    for (const std::string& name : Split(path, '/')) {
        SceneObject* const parent = object;
        // The first name is looked up in the scene, and later ones below the object found or made
        // before. With only "Town" present, "Town/Gate/Lamp" finds it, makes "Gate" under it and
        // then "Lamp" under "Gate".
        object = parent ? parent->FindChild(name) : SceneObject::Find(name);
        if (object)
            continue;
        object = SceneObject::Create(name);
        if (parent)
            object->SetParent(parent);
    }
    return object;
}

Component* Util::GetOrAddComponent(SceneObject* object, const ClassInfo& type) {
    return object ? object->GetOrAddComponent(type) : nullptr;
}

std::string Util::GetGameObjectNodePath(const SceneObject* object) {
    std::string path;
    // Climbs from the object to its root and puts each name in front: "Lamp", "Gate/Lamp",
    // "Town/Gate/Lamp". The check for an empty path avoids a "/" at the end. Null gives an empty
    // text.
    for (; object; object = object->Parent())
        path = path.empty() ? object->Name() : object->Name() + "/" + path;
    return path;
}

// Components of the given class that are no Behaviour are passed over, as the cast yields null for
// them.
void Util::SetAllSubNodeComponentsState(SceneObject* object, bool enabled, const ClassInfo& type) {
    if (object)
        for (Component* component : object->GetComponentsInChildren(type))
            if (auto* const behaviour = dynamic_cast<Behaviour*>(component))
                behaviour->SetEnabled(enabled);
}

bool Util::TouchObjectbyName(Vector2 point, std::string_view name) {
    const Camera* const camera = Camera::Main();
    // Checks all hits along the ray, not just the nearest, which is why a hidden object counts.
    // Without a main camera no ray is cast, and the result is false.
    return camera && std::ranges::any_of(Physics::RaycastAll(camera->ScreenPointToRay(point)), [&](const RayHit& hit) {
               return hit.Object && hit.Object->Name() == name;
           });
}

Camera* Util::GetUICamera() { return PanelManager::UICamera(); }

// The quoted names are what scripts call, so a C++ function can be renamed freely, but a changed
// string breaks the scripts that use it. Names bound twice differ in their parameter types, for
// instance to accept an object or its Transform.
const Class<Util> Util::s_Class("VantorFramework.Util", [](Builder<Util>& c) {
    c.New<>();
    c.Function("Int", [](const ScriptValue& value) { return Int(value); });
    c.Function("Float", [](const ScriptValue& value) { return Float(value); });
    c.Function("Long", [](const ScriptValue& value) { return Long(value); });
    // Overload picks the version for floats, as the bare name would be ambiguous. Scripts don't
    // get the one for integers, so Random(1, 3) may return a fraction.
    c.Function("Random", Overload<float, float>(&Util::Random));
    c.Function("Uid", &Util::Uid);
    c.Function("GetTime", &Util::GetTime);
    c.Function("Child", &Util::Child);
    c.Function("Child", [](Transform& node, std::string_view path) { return Child(node.GetSceneObject(), path); });
    c.Function("Peer", &Util::Peer);
    c.Function("Peer", [](Transform& node, std::string_view path) { return Peer(node.GetSceneObject(), path); });
    c.Function("md5", &Util::md5);
    // Returns the MD5 digest and the size of the file at an absolute path. Throws for files that neither came with the game nor were
    // downloaded.
    c.Function("md5file", [](std::string path) { return md5file(Folders::Readable(path)); });
    c.Function("ClearChild", &Util::ClearChild);
    c.Function("ClearMemory", &Util::ClearMemory);
    c.Function("GetRelativePath", &Util::GetRelativePath);
    // Returns the text of the file at an absolute path. Throws for files that neither came with the game nor were downloaded.
    c.Function("GetFileText", [](std::string path) { return GetFileText(Folders::Readable(path)); });
    c.Function("AppContentPath", &Util::AppContentPath);
    c.Function("CheckRuntimeFile", &Util::CheckRuntimeFile);
    // CallMethod is a template and has no single address to bind, so scripts get CallMethodWith
    // under its name.
    c.Function("CallMethod", [](std::string_view module, std::string_view function, const OpenArguments& values) {
        return CallMethodWith(module, function, values);
    });
    c.Function("CheckEnvironment", &Util::CheckEnvironment);  // always true
    c.Function("FindObjectInChildren", &UtilityHelp::FindObjectInChildren);
    c.Function("FindInChildren", &UtilityHelp::FindInChildren);
    c.Function("VersionCompare", &Util::VersionCompare);
    c.Function("TouchObjectbyName", &Util::TouchObjectbyName);
    c.Function("SetLayer", &Util::SetLayer);
    c.Function("GetOrCreateObjByPath", &Util::GetOrCreateObjByPath);
    c.Function("GetOrAddComponent", &Util::GetOrAddComponent);
    c.Function("GetOrAddComponent",
               [](std::string_view path, const ClassInfo& type) { return GetOrAddComponent(GetOrCreateObjByPath(path), type); });
    c.Function("GetGameObjectNodePath", &Util::GetGameObjectNodePath);
    c.Function("SetAllSubNodeComponentsState", &Util::SetAllSubNodeComponentsState);
    c.Function("ConvertSecondToString", &Util::ConvertSecondToString);
    c.Function("ConvertSecondToFormatString", &Util::ConvertSecondToFormatString);
    c.Function("GetUICamera", &Util::GetUICamera);
    // Keep the step through Folders::Downloaded: the helper deletes the files of whatever folder
    // it is given.
    c.Function("CheckAndDeleteAllFilesInDir", [](std::string folder) { CheckAndDeleteAllFilesInDir(Folders::Downloaded(folder)); });
    c.Function("GetFileExtName", &Util::GetFileExtName);
    c.Function("EncryptBuff", &Util::EncryptBuff);
    c.Function("GetEncryptKey", &Util::GetEncryptKey);
    c.Function("GetVersionCodeOrBuildNumber", &Util::GetVersionCodeOrBuildNumber);
    // Returns whether the pack has a text with this name, and the text itself: as a string if the last argument is a string, as a list
    // of bytes if it is a table.
    c.Function("ReadAssetFromABFile", [](Pack& pack, std::string_view name, std::string_view) {
        // The unnamed last argument serves to choose the overload, and its content is not read.
        // The flag tells a missing asset from one whose text is empty.
        const auto* const asset = pack.Load<TextAsset>(name);
        return std::pair(asset != nullptr, asset ? asset->Text() : std::string());
    });
    c.Function("ReadAssetFromABFile", [](Pack& pack, std::string_view name, const ScriptTable&) {
        using Bytes = std::vector<std::uint8_t>;
        const auto* const asset = pack.Load<TextAsset>(name);
        // Copies the bytes into a list of their own, so the result doesn't point into the asset. A
        // missing asset gives false and no list, rather than an empty one.
        return std::pair(asset != nullptr, asset ? std::optional(Bytes(asset->Bytes().begin(), asset->Bytes().end())) : std::nullopt);
    });
    c.Function("IsAbsoluteHttpPath", &Util::IsAbsoluteHttpPath);
    c.Property("OpenedAddresses", &OpenedAddresses);  // web addresses that the game has opened in the browser in this run, in order
    c.Property("DataPath", &Util::DataPath);
    c.Property("NetAvailable", &Util::NetAvailable);
    c.Property("IsWifi", &Util::IsWifi);
});
