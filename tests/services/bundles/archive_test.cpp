/*
 * Checks that archives and bundle manifests survive a round trip, and that damaged or oversized
 * ones are refused. The bad inputs are mostly made from good ones by small edits to the text or
 * bytes, so that each has one fault to be refused for. Archives report a fault by throwing with a
 * reason, manifests by returning nothing.
 */
#include "services/bundles/archive.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "services/bundles/manifest.h"

namespace {

using services::AssetBundleManifest;
using services::ReadArchive;
using services::WriteArchive;

std::string Replaced(std::string text, const std::string& from, const std::string& to) {
    // The search goes on behind the inserted text. Turning "b.hd" into "b.hd.sd" would otherwise
    // find its own result again and never end.
    for (std::size_t at = 0; (at = text.find(from, at)) != text.npos; at += to.size())
        text.replace(at, from.size(), to);
    return text;
}

TEST(Archive, GivesBackItsFilesAndEqualFilesGiveEqualBytes) {
    for (const engine::BundleFiles& files : {engine::BundleFiles{}, {{"a/b.json", "{}"}, {"c.txt", ""}}}) {
        EXPECT_EQ(ReadArchive(WriteArchive(files)), files);
        EXPECT_EQ(WriteArchive(files), WriteArchive(files));
    }
}

TEST(Archive, BadOnesAreRefused) {
    // The names are equally long, so one can be written over the other without moving any offset.
    // With 600 bytes each, a limit of 599 already stops the first file, and a total of 1199 lets
    // the first pass and stops the second.
    const std::string good = WriteArchive({{"one.txt", std::string(600, 'x')}, {"two.txt", std::string(600, 'y')}});
    std::string link = good;
    // Byte 41 is the top of the entry's external attributes, where Unix keeps the file type; 0xa
    // in its upper half means a symbolic link.
    link[link.find("PK\1\2") + 41] = '\xa1';  // the kind of file, in the directory's first entry
    const struct {
        std::string archive;
        services::ArchiveLimits limits;
        const char* why;
    } cases[] = {{"", {}, "damaged"},
                 {good.substr(0, good.size() - 9), {}, "damaged"},
                 {WriteArchive({{"/etc/a.txt", ""}}), {}, "elsewhere"},
                 {WriteArchive({{"a/../../b.txt", ""}}), {}, "elsewhere"},
                 {WriteArchive({{"a\\b.txt", ""}}), {}, "elsewhere"},
                 {link, {}, "no plain file"},
                 {Replaced(good, "two.txt", "one.txt"), {}, "twice"},
                 {good, {.archiveBytes = 50}, "too large"},
                 {good, {.entries = 1}, "too many"},
                 {good, {.entryBytes = 599}, "one.txt is too large"},
                 {good, {.allBytes = 1199}, "two.txt is too large"}};
    for (const auto& bad : cases) {
        EXPECT_THAT([&] { ReadArchive(bad.archive, bad.limits); },
                    testing::ThrowsMessage<engine::Error>(testing::HasSubstr(bad.why)));
    }
}

TEST(Manifest, FollowsDependenciesThroughCirclesAndRefusesWhatCouldLeaveTheCache) {
    // Makes the circle ui/a, c, b.hd, ui/a. The answer for "ui/a" must leave out "ui/a" itself.
    AssetBundleManifest made({"ui/a", "b.hd", "c"}, [](const std::string& name) {
        return std::vector<std::string>{name == "ui/a" ? "c" : name == "c" ? "b.hd" : "ui/a"};
    });
    for (const std::string& name : made.GetAllAssetBundles()) made.SetAssetBundleHash(name, std::string(32, '7'));
    const std::string text = made.ToText();
    EXPECT_THAT(AssetBundleManifest::Parse(text).value().GetAllDependencies("ui/a"), testing::ElementsAre("b.hd", "c"));

    // Each pair replaces every occurrence in the text. "../7" is as long as "7777", so the hash
    // keeps its 32 characters and must be refused for what they are.
    const std::pair<const char*, const char*> faults[] = {
        {"ui/a", "ui/.."},   {"ui/a", "/a"},   {"ui/a", "UI"},         {"ui/a", "c"},
        {"b.hd", "b.hd.sd"}, {"7777", "../7"}, {"[\"c\"]", "[\"d\"]"}, {"bundles", "others"}};
    for (const auto& [from, to] : faults) EXPECT_FALSE(AssetBundleManifest::Parse(Replaced(text, from, to))) << to;
    // The padding alone is as long as the limit, so with the text before it the whole is too long.
    EXPECT_FALSE(AssetBundleManifest::Parse(text + std::string(AssetBundleManifest::c_mostBytes, ' ')));
}

}  // namespace
