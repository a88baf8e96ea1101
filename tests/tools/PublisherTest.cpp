#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "engine/codec/Base64.h"
#include "engine/codec/Digest.h"
#include "engine/codec/Xml.h"
#include "engine/web/WebRequest.h"
#include "tests/tools/ServerProcess.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::HasSubstr;

namespace {

// Sends requests to omni-server, which stands in for the publisher, without the game.
class Publisher : public testing::Test {
protected:
    ServerProcess m_Server{{"/tmp"}};
    std::string Get(const std::string& address) {
        const auto request = WebRequest::Get(address.starts_with("http") ? address : m_Server.Address() + address);
        EXPECT_TRUE(request->Wait(10));
        Status = request->Status();
        return request->Text();
    }
    std::string Sign(const std::string& text, const std::string& path) {
        return "&sign=" + Base64::Encode(Digest::HmacSha1(text, "key" + m_Server.Address() + path));
    }
    std::string Token = [this] {
        const std::string query = "key=key&deviceid=1&_";
        return XmlElement::Parse(Get("/init?" + query + "=100" + Sign(query + "100", "/init"))).NeededChild("Token").NeededAttribute("Id");
    }();
    int Status = 0;
};

}  // namespace

TEST_F(Publisher, SellsAndTakesReports) {
    const XmlElement goods = XmlElement::Parse(Get("/store/getGoodsPay/" + Token + "?goodskey=dew"));
    EXPECT_EQ(goods.NeededChild("Goods").NeededAttribute("Key"), "dew");
    EXPECT_EQ(goods.NeededChild("List").Children().size(), 5u);
    Get("/store/getGoodsPay/other?goodskey=dew");
    EXPECT_EQ(Status, 403);

    const std::string open = "/store/open?comment=a&b=c&token=" + Token + "&Sign=1&paymenttype=";
    EXPECT_THAT(Get(open + "C&paymentcode=Card&paymentcountry=US&goodskey=dew&goodsnum=2"), HasSubstr("2 × dew for $1.98"));
    EXPECT_THAT(Get(open + "S&paymentcode=microsoft&paymentcountry=US"), HasSubstr("<xmlResult>failure"));
    const XmlElement order = XmlElement::Parse(Get(open + "S&paymentcode=microsoft&paymentcountry=US&goodskey=dew&goodsnum=2"));
    const auto field = [&](const char* name) { return order.NeededChild(name).Text(); };
    EXPECT_EQ(field("xmlResult"), "success");
    const std::string sign =
        Digest::Of("microsoft|" + field("amount") + "|" + field("currencyCode") + "|9N|Succeeded|" + Digest::Of(field("secretKey")));
    // Here, "status" is a field of the report. In queries that aren't for the publisher, it sets the status code of the reply.
    const std::string report = field("notifyUrl") + "?orderkey=" + field("orderKey") + "&transactionid=9N&amount=" + field("amount") +
                               "&description=x&currencycode=USD&status=Succeeded&version=v1&sign=";
    EXPECT_EQ(Get(report + sign), "success");
    Get(report + "0");
    EXPECT_EQ(Status, 403);
    EXPECT_EQ(Get(field("returnUrl")), "cancelled");
}

TEST_F(Publisher, TakesRatingsAndSignaturesALittleOld) {
    const std::string path = "/user/ratingReview";
    Get(path + "?token=t&appkey=key&customerkey=7" + Sign("token=t&appkeykey&customerkey7", path));
    EXPECT_EQ(Status, 200);
    Get(path + "?token=t&appkey=key&customerkey=7" + Sign("token=t&appkey=key&customerkey=7", path));
    EXPECT_EQ(Status, 403);

    const std::string query = "account=Ada&password=x&token=" + Token + "&appkey=key&_=", up = "/user/normalsignup";
    for (const auto& [signedAt, status] :
         {std::pair("630000000000000000", 403), {"630000000000990000", 200}, {"630000000001000001", 403}}) {
        Get(up + "?" + query + "630000000001000000" + Sign(query + signedAt, up));
        EXPECT_EQ(Status, status) << signedAt;
    }
}
