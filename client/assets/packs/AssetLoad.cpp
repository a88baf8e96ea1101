#include "client/assets/packs/AssetLoad.h"

#include "engine/pack/Pack.h"

AssetLoad::AssetLoad(Pack* pack, std::shared_ptr<AssetRead> read, AssetLoadCallBack callback, Cache cache)
    : request(std::move(read)), callBack(std::move(callback)), cacheCallBack(std::move(cache)), assetBundle(pack) {}

bool AssetLoad::IsDone() const { return request->IsDone(); }

void AssetLoad::OnFinish() {
    const auto read = std::exchange(request, nullptr);
    cacheCallBack(read->Results(), std::exchange(callBack, nullptr));
}
