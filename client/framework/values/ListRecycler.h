#pragma once

#include "client/framework/values/GenericObjectPool.h"

#include <memory>
#include <vector>

// Empty lists to borrow, one pool for each type of element.
template <class T>
class ListRecycler {
public:
    using List = std::vector<T>;

    static std::shared_ptr<List> Get() { return Pool().Get(); }
    static void Release(std::shared_ptr<List> list) { Pool().Release(std::move(list)); }

private:
    static GenericObjectPool<List>& Pool() {
        static GenericObjectPool<List> pool({}, [](List& list) { list.clear(); });
        return pool;
    }
};
