/*
 * Loads product tables from a JSON file into the one ProductConfig and looks up two ids after each
 * load. An id without a usable row stands for itself. The cases share that object, so they also
 * show that a load, even a failed one, leaves no row of an earlier table behind.
 */
#include "client/sdk/ProductConfig.h"

#include "engine/base/Files.h"
#include "engine/device/Folders.h"
#include "tests/Logged.h"

#include <gtest/gtest.h>

TEST(ProductConfig, ARowThatCannotBeReadCostsItselfAlone) {
    ProductConfig& products = ProductConfig::Instance();
    EXPECT_EQ(products.GetProductId("1001"), "1001");

    const std::string path = Folders::Persistent() + "/product.json";
    const struct {
        const char* Text;
        bool IsTable;
        const char *Id1001, *Id1002;
        bool HasFault = false;  // in one of its rows
    } cases[] = {
        {R"({"1001":"gems.small","1002":""})", true, "gems.small", "1002"},
        {R"({"1002":"gems.large"})", true, "1001", "gems.large"},
        {R"({"1001":"gems.small","1002":{}})", true, "gems.small", "1002", true},
        {R"({"1001":null,"1002":7})", true, "1001", "7", true},
        {R"({"1001":"gems.small"})", true, "gems.small", "1002"},
        {R"(["gems.small"])", false, "1001", "1002"},
        {"null", false, "1001", "1002"},
        {R"({"1001":"gems.small")", false, "1001", "1002"},
    };
    // An empty text counts as no row and isn't an error, while the number 7 is read as "7". An
    // error is logged both for a bad row, where Load still returns true, and for a text that is no
    // table.
    for (const auto& [text, isTable, id1001, id1002, hasFault] : cases) {
        Files::Write(path, text);
        const Logged errors(Log::Level::Error);
        EXPECT_EQ(products.Load(path), isTable) << text;
        EXPECT_EQ(ProductConfig::hasSeverConfig, isTable) << text;
        EXPECT_EQ(errors.Lines.empty(), isTable && !hasFault) << text;
        EXPECT_EQ(products.GetProductId("1001"), id1001) << text;
        EXPECT_EQ(products.GetProductId("1002"), id1002) << text;
    }

    // Loads a good row first, so that the missing file has something to clear.
    Files::Write(path, R"({"1001":"gems.small"})");
    EXPECT_TRUE(products.Load(path));
    EXPECT_FALSE(products.Load(path + ".missing"));
    EXPECT_FALSE(ProductConfig::hasSeverConfig);
    EXPECT_EQ(products.GetProductId("1001"), "1001");
}
