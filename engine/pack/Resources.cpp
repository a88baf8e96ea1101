/*
 * Looks up assets by path in the one built-in pack, which Open sets and which stays null when
 * opening fails. Load and LoadAll take candidates from the pack's contents, keep those whose path
 * fits, and get the objects from GetAsset.
 */
#include "engine/pack/Resources.h"

#include "engine/base/Text.h"
#include "engine/object/SceneObject.h"
#include "engine/pack/PackContents.h"

namespace {

Pack* s_BuiltIn = nullptr;

}  // namespace

Pack* Resources::BuiltIn() { return s_BuiltIn; }

bool Resources::Open(const std::string& folder) {
    s_BuiltIn = Pack::OpenBuiltIn(folder + "/" + std::string(PackFormat::ResourcesFile));
    return s_BuiltIn != nullptr;
}

Object* Resources::Load(std::string_view path, const ClassInfo* type) {
    if (s_BuiltIn)
        for (const std::uint32_t place : s_BuiltIn->m_Contents->Find(path, type))
            if (PackFile::IsPath(s_BuiltIn->m_Contents->File->Assets()[place], path))
                return s_BuiltIn->m_Contents->GetAsset(place);
    return nullptr;
}

std::vector<Object*> Resources::LoadAll(std::string_view path, const ClassInfo* type) {
    std::vector<Object*> assets;
    if (!s_BuiltIn)
        return assets;
    Pack::Contents& contents = *s_BuiltIn->m_Contents;
    for (const std::uint32_t place : contents.FindAll(type)) {
        const PackFile::Asset& found = contents.File->Assets()[place];
        const std::string_view own = found.Path;
        // The slash must follow directly: "LoadingImg" takes "LoadingImg/Eggs_1", but not
        // "LoadingImg2/A", which has '2' at index 10.
        const bool isBelow =
            path.empty() || (own.size() > path.size() && own[path.size()] == '/' && EqualsIgnoringCase(own.substr(0, path.size()), path));
        if (isBelow || PackFile::IsPath(found, path))
            if (Object* asset = contents.GetAsset(place))
                assets.push_back(asset);
    }
    return assets;
}

void Resources::Unload(Object* asset) { DestroyNow(asset); }
