/*
 * Checks that a pool lends an element to one owner at a time and resets it for the next one, and
 * that recycled lists come back empty.
 */
#include "client/framework/values/ListRecycler.h"

#include <gtest/gtest.h>

TEST(GenericObjectPool, NeverHandsOneElementToTwoOwners) {
    GenericObjectPool<int> pool({}, [](int& number) { number = 0; });
    const auto first = pool.Get(), second = pool.Get();
    *first = 5;
    pool.Release(first);
    // The second release changes nothing: first is stored once, and second still counts as active.
    pool.Release(first);
    EXPECT_EQ(pool.countInactive(), 1);
    EXPECT_EQ(pool.countActive(), 1);
    EXPECT_EQ(pool.Get(), first);
    EXPECT_EQ(*first, 0);
    EXPECT_NE(pool.Get(), first);
}

TEST(ListRecycler, LendsEmptyLists) {
    const auto list = ListRecycler<int>::Get();
    list->push_back(1);
    ListRecycler<int>::Release(list);
    EXPECT_EQ(ListRecycler<int>::Get(), list);
    EXPECT_TRUE(list->empty());
}
