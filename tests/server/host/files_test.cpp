#include "server/host/files.h"

#include <gtest/gtest.h>

#include "engine/base/reset.h"
#include "tests/server/host/served_folder.h"

namespace server {
namespace {

TEST(Files, ServesWhatLiesInItsFoldersAndNothingElse) {
    const Files files({"/no/such/folder", MakeServedFolder()});
    for (const char* target : {"/a.txt", "/a/b%20c.json", "/a.txt?lang=../secret", "/in"}) {
        ASSERT_TRUE(files.Get(target)) << target;
        EXPECT_EQ(files.Get(target)->size, 6u);
    }
    const std::string absolute = "/" + (engine::DataFolder::Path() / "secret").string();
    for (const char* target :
         {"", "/", "/a", "/a/", "a.txt", "/../secret", "/a/../a.txt", "/%2e%2e/secret", "/..%2fsecret", "/out",
          "/beside/secret", "/.secret", "/a.txt%00", "/a.txt%", "/%zz", absolute.c_str()}) {
        EXPECT_FALSE(files.Get(target)) << target;
    }
    engine::ResetProcess();
}

}  // namespace
}  // namespace server
