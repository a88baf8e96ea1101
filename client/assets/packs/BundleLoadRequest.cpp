#include "client/assets/packs/BundleLoadRequest.h"

#include "client/assets/XORFileStream.h"
#include "client/assets/packs/AssetBundleModule.h"
#include "client/assets/packs/PackPlaces.h"
#include "client/config/ClientConfig.h"
#include "client/config/device/DeviceTool.h"
#include "client/config/json/JsonManager.h"
#include "client/framework/Client.h"
#include "engine/base/Files.h"
#include "engine/log/Log.h"
#include "engine/pack/Pack.h"

#include <algorithm>

namespace {

bool CameWithApplication(std::string_view folder) { return folder.starts_with(PackPlaces::SPath_Url()); }

}  // namespace

BundleLoadRequest::BundleLoadRequest(std::string packName, std::string referrer, LoadedABType type, AssetBundleLoadCallBack callback)
    : name(std::move(packName)), m_DependenciesBy(std::move(referrer)), m_CallBack(std::move(callback)), m_Type(type) {
    const std::string platform = AssetBundleModule::PlatformName();
    try {
        if (const std::string place = PackPlaces::GetDataReadPath(name); !place.empty())  // an empty one would be the working directory
            m_CreateRequest = LoadAssetbundleAsync(place + platform + "/", name);
    } catch (const std::exception& error) {
        Log::Error("can't open pack " + name + ": " + error.what());
    }
    AssetBundleModule& packs = *AssetBundleModule::GetInst();
    if (const PackManifest* const manifest = packs.AssetBundleManifestObject())
        for (const std::string& needed : manifest->DirectDependencies(name))
            Dependeccies.push_back(packs.RemapVariantName(needed));
    else if (name != platform && name != platform + PackPlaces::TheNewString)
        Log::Error("[AssetBundleLoad]no AssetBundleManifestObject,name:" + name);
    Awaited = Dependeccies;
}

BundleLoadRequest::~BundleLoadRequest() {
    // Closes the pack if neither OnFinish nor Drop was called.
    if (Pack* const pack = m_CreateRequest ? m_CreateRequest->Result() : nullptr)
        pack->Unload(true);
}

bool BundleLoadRequest::IsDone() const { return !m_CreateRequest || m_CreateRequest->IsDone(); }

std::shared_ptr<LoadedAB> BundleLoadRequest::OnFinish(AssetBundleLoadCallBack& callback) {
    callback = std::exchange(m_CallBack, nullptr);
    const auto read = std::exchange(m_CreateRequest, nullptr);
    Pack* const pack = read ? read->Result() : nullptr;
    if (!pack)
        return nullptr;
    auto loaded = std::make_shared<LoadedAB>(pack, Dependeccies, m_DependenciesBy, m_Type);
    if (m_Type == LoadedABType::RESIDENT && DeviceTool::MemoryLevel() != DeviceLevel::Low)
        loaded->LoadAllAssets();
    return loaded;
}

void BundleLoadRequest::Drop() {
    if (Pack* const pack = m_CreateRequest ? m_CreateRequest->Result() : nullptr)
        pack->Unload(true);
    m_CreateRequest = nullptr;
}

std::shared_ptr<PackRead> BundleLoadRequest::LoadAssetbundleAsync(std::string_view folder, std::string_view packName) {
    if (!CameWithApplication(folder))
        return Pack::OpenLater(Files::Below(std::string(folder), packName));
    const std::string path = Files::Below(std::string(folder), GetDESName(packName));
    if (const int key = Client::Client_Config().XORKey; key != 0)
        return Pack::OpenLater(std::make_shared<XORFileStream>(path, key));
    return Pack::OpenLater(path);
}

Pack* BundleLoadRequest::LoadAssetbundleSync(std::string_view folder, std::string_view packName) try {
    if (!CameWithApplication(folder))
        return Pack::Open(Files::Below(std::string(folder), packName));
    const std::string path = Files::Below(std::string(folder), GetDESName(packName));
    const int key = Client::Client_Config().XORKey;
    if (key == 0)
        return Pack::Open(path);
    XORFileStream file(path, key);
    std::string bytes(static_cast<std::size_t>(file.Length()), '\0');
    bytes.resize(file.Read(bytes.data(), bytes.size()));
    return Pack::OpenBytes(std::move(bytes));
} catch (const std::exception& error) {
    Log::Error("can't open pack " + std::string(packName) + ": " + error.what());
    return nullptr;
}

std::string BundleLoadRequest::GetDESName(std::string_view packName) {
    if (Client::Client_Config().DESKey.empty())
        return std::string(packName);
    static OrderedMap<std::string, std::string> s_DESNameDict;  // read when it is first needed, for all packs
    if (s_DESNameDict.empty())
        s_DESNameDict = JsonManager::Deserialize<OrderedMap<std::string, std::string>>(
                            Files::ReadText(PackPlaces::SPath_Url() + AssetBundleModule::PlatformName() + "/ABDESNameDict.json"))
                            .value_or(OrderedMap<std::string, std::string>());
    return s_DESNameDict.at(packName);
}
