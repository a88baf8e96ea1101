#include "engine/codec/Xml.h"

#include "engine/base/Errors.h"

#include <gtest/gtest.h>

#include <random>

TEST(Xml, GivesWhatStandsInADocument) {
    const XmlElement root = XmlElement::Parse(R"(<?xml version="1.0" encoding="gb2312"?>
        <!-- Goods -->
        <Goods Key="a &amp; b" x:Key="other" xmlns:x="urn:x">
            <Price> 中 <b>9</b><![CDATA[ <&> ]]></Price>
            <x:Price>1</x:Price> <Price>2</Price>
        </Goods>)");
    EXPECT_TRUE(root.Is("Goods"));
    EXPECT_FALSE(root.Is("goods"));
    EXPECT_EQ(root.Attribute("Key"), "a & b");
    EXPECT_EQ(root.Attribute("key"), std::nullopt);
    EXPECT_EQ(root.Children().size(), 3u);
    EXPECT_EQ(root.NeededChild("Price").Text(), " 中 9 <&> ");
    EXPECT_EQ(root.Text(), " 中 9 <&> 12");
    EXPECT_FALSE(root.Children()[1].Is("Price"));
    EXPECT_THROW(root.NeededChild("b"), FormatError);
    EXPECT_THROW(root.NeededAttribute("Id"), FormatError);
    EXPECT_EQ(XmlElement::Parse("<a> <b/> </a>").Text(), "");
    EXPECT_EQ(XmlElement::Parse("<!DOCTYPE a><a>&lt;&#65;</a>").Text(), "<A");
}

TEST(Xml, RefusesWhatIsBrokenOrWantsMore) {
    for (const std::string document :
         {"", " ", "text", "<a>", "<a></b>", "<a/><b/>", "<a b='1' b='2'/>", "<a b=1/>", "<x:a/>", "<a>&b;</a>", "<a>\xFF</a>",
          "<p>&nbsp;</p>", "<!DOCTYPE a [<!ENTITY b 'c'>]><a>&b;</a>", "<!DOCTYPE a [<!ENTITY b 'c'>]><a d='&b;'/>",
          "<!DOCTYPE a [<!ENTITY b SYSTEM 'file:///etc/passwd'>]><a>&b;</a>", "<!DOCTYPE a SYSTEM 'http://127.0.0.1:1/a.dtd'><a>&b;</a>",
          "<!DOCTYPE a SYSTEM 'http://127.0.0.1:1/a.dtd'><a d='&b;'/>", "<!DOCTYPE a [<!ATTLIST a b CDATA 'c'>]><a/>"})
        EXPECT_THROW(XmlElement::Parse(document), FormatError) << document;
    std::string deep;
    for (int i = 0; i < 100'000; ++i)
        deep += "<a>";
    EXPECT_THROW(XmlElement::Parse(deep), FormatError);
    EXPECT_THROW(XmlElement::Parse("<a>" + std::string(5 << 20, 'b') + "</a>"), FormatError);
}

// A server's reply may be cut off or have wrong bytes. Then Parse returns or throws a FormatError, and never crashes.
TEST(Xml, DamagedDocumentsAreReadOrRefused) {
    const std::string document =
        "<?xml version='1.0'?><!DOCTYPE r [<!ENTITY e 'x'>]><r xmlns:n='u' a='&amp;'>t<n:b c='d'/><![CDATA[x]]><?p q?><!--c--></r>";
    std::mt19937 random(1);
    for (std::size_t end = 0; end < document.size(); ++end)
        EXPECT_THROW(XmlElement::Parse(std::string_view(document).substr(0, end)), FormatError) << end;
    for (int round = 0; round < 5000; ++round) {
        std::string damaged = document;
        for (int i = 0; i < 3; ++i)
            damaged[random() % damaged.size()] = random() % 2 ? "<>&'/![]"[random() % 8] : static_cast<char>(random());
        try {
            XmlElement::Parse(damaged).Text();
        } catch (const FormatError&) {
        }
    }
}
