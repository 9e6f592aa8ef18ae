/*
 * Checks which request targets Files answers from folders on disk and how it picks among language
 * versions of a page put in with Replace. Content sizes stand in for the content.
 */
#include "server/host/files.h"

#include <gtest/gtest.h>

#include "engine/base/reset.h"
#include "tests/server/host/served_folder.h"

namespace server {
namespace {

TEST(Files, ServesWhatLiesInItsFoldersAndNothingElse) {
    // The first folder doesn't exist, so each hit also shows that the search goes on to the next.
    const Files files({"/no/such/folder", MakeServedFolder()});
    for (const char* target : {"/a.txt", "/a/b%20c.json", "/a.txt?lang=../secret", "/in"}) {
        ASSERT_TRUE(files.Get(target)) << target;
        EXPECT_EQ(files.Get(target)->size, 6u);
    }
    // Begins with two slashes: joining what follows the first one to a folder as a path would
    // replace the folder.
    const std::string absolute = "/" + (engine::DataFolder::Path() / "secret").string();
    for (const char* target :
         {"", "/", "/a", "/a/", "a.txt", "/../secret", "/a/../a.txt", "/%2e%2e/secret", "/..%2fsecret", "/out",
          "/beside/secret", "/.secret", "/a.txt%00", "/a.txt%", "/%zz", absolute.c_str()}) {
        EXPECT_FALSE(files.Get(target)) << target;
    }
    engine::ResetProcess();
}

TEST(Files, APageComesInTheLanguageThatIsAskedForWhereThereIsOne) {
    Files files({});
    files.Replace("page.html", "Hello");
    files.Replace("page.de_de.html", "Hallo Welt");
    // Sizes tell the pages apart: "Hello" has 5 characters, "Hallo Welt" 10. For ja_jp there is no
    // page, so the plain one comes.
    const std::pair<const char*, std::uint64_t> cases[] = {{"/page.html", 5},
                                                           {"/page.html?lang=de_de", 10},
                                                           {"/page.html?a=b&lang=de_de&c", 10},
                                                           {"/page.html?lang=ja_jp", 5}};
    for (const auto& [target, size] : cases) EXPECT_EQ(files.Get(target)->size, size) << target;
}

}  // namespace
}  // namespace server
