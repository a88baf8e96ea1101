/*
 * Checks the forms in which WebAddress returns an address, by a table of given texts and expected
 * results, and that it refuses incomplete or foreign ones with a FormatError.
 */
#include "engine/web/WebAddress.h"

#include "engine/base/Errors.h"

#include <gtest/gtest.h>

#include <string>

TEST(WebAddress, IsKeptAsItWasGivenAndAskedForInItsShortestForm) {
    struct Case {
        const char *Given, *Absolute, *Query;
    };
    // A # ends what Query returns, while Absolute escapes it as %23 and keeps what follows.
    for (const Case& one :
         {Case{"HTTPS://example.org:443/a b/../c?x=é&y=1", "https://example.org/c?x=%C3%A9&y=1", "?x=é&y=1"},
          {"http://127.0.0.1:8010", "http://127.0.0.1:8010/", ""},
          {"http://example.org/store?", "http://example.org/store", "?"},
          {"http://example.org/a?b?c#d?e", "http://example.org/a?b?c%23d?e", "?b?c"},
          {"http://example.org/a#b?c", "http://example.org/a%23b?c", ""}}) {
        const WebAddress address(one.Given);
        EXPECT_EQ(address.Text(), one.Given);
        EXPECT_EQ(address.Absolute(), one.Absolute);
        EXPECT_EQ(address.Query(), one.Query);
    }
    for (const char* const text : {"", "/store", "example.org", "http://", "http://a:99999/", "mailto:a@b"})
        EXPECT_THROW(WebAddress{text}, FormatError) << text;
}
