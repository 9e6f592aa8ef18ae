/*
 * Offers web, file, option-like, empty and mail addresses to the opener. Opened must list only the
 * web and mail ones, in the order given.
 */
#include "services/address_opener.h"

#include <gmock/gmock.h>

#include "engine/base/reset.h"

TEST(AddressOpener, OpensPagesAndMailsButStartsNoProgram) {
    for (const char* address :
         {"https://corvane.example/", "file:///bin/sh", "--help", "", "mailto:a@corvane.example"}) {
        services::AddressOpener::Open(address);
    }
    EXPECT_THAT(services::AddressOpener::Opened(),
                testing::ElementsAre("https://corvane.example/", "mailto:a@corvane.example"));
    engine::ResetProcess();
}
