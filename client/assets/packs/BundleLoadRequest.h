#pragma once

#include "client/assets/AssetBundleMD5.h"
#include "client/assets/packs/LoadedAB.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

class PackRead;

// A pack that is being opened. Packs that came with the application may have other file names (ClientConfig's DESKey) and
// masked bytes (its XORKey); downloaded ones are plain.
class BundleLoadRequest {
public:
    // Begins to read at once. Throws when the pack should have another file name and has none.
    BundleLoadRequest(std::string packName, std::string referrer, LoadedABType type, AssetBundleLoadCallBack callback);
    ~BundleLoadRequest();
    BundleLoadRequest(const BundleLoadRequest&) = delete;

    const std::string name;
    std::vector<std::string> Dependeccies;  // the packs that it needs itself
    std::vector<std::string> Awaited;       // those of them that have to be there first
    std::string Missing;                    // one that could not be loaded

    bool IsDone() const;
    void AddCallBack(const AssetBundleLoadCallBack& callback) { m_CallBack += callback; }
    // The loaded pack, or none when its file is missing or damaged; and who wants to know.
    std::shared_ptr<LoadedAB> OnFinish(AssetBundleLoadCallBack& callback);
    // Instead of that: nobody wants the pack any more, whether it has come or not.
    void Drop();

    // From a folder that ends with "/"; at once. None when there is no sound pack.
    static Pack* LoadAssetbundleSync(std::string_view folder, std::string_view packName);

private:
    static std::shared_ptr<PackRead> LoadAssetbundleAsync(std::string_view folder, std::string_view packName);
    static std::string GetDESName(std::string_view packName);

    std::shared_ptr<PackRead> m_CreateRequest;
    std::string m_DependenciesBy;
    AssetBundleLoadCallBack m_CallBack;
    LoadedABType m_Type;
};
