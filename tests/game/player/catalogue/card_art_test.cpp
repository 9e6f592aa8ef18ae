/*
 * Writes small content folders and checks which card pictures and which complaints come out of
 * them. A test first paints pictures and writes data, then calls OpenWithIndex, which adds the
 * index and opens the folder, so the files have to be there before it. Pictures are one pixel high
 * and differ in width where their origin matters, so that the number of pixels tells which file a
 * sprite came from. The fixture registers the types first and resets the process after each test.
 */
#include <gmock/gmock.h>

#include <fstream>

#include "engine/base/reset.h"
#include "engine/device/data_folder.h"
#include "engine/shown/pictures/picture.h"
#include "game/player/catalogue/cards_check.h"
#include "game/player/catalogue/catalogue_types.h"
#include "game/player/catalogue/unit_meta_data_index.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace {

class CardArtTest : public testing::Test {
protected:
    CardArtTest() { RegisterCatalogueTypes(); }
    ~CardArtTest() override { engine::ResetProcess(); }

    std::filesystem::path FileAt(const std::string& path) const {
        // Neither an output stream nor, as far as the helpers rely on it, SavePng makes missing
        // folders, so they are made here for both.
        std::filesystem::create_directories((m_folder / path).parent_path());
        return m_folder / path;
    }
    void Write(const std::string& path, const std::string& text) const {
        std::ofstream(FileAt(path + ".json")) << text;
    }
    void Paint(const std::string& path, int width) const {
        engine::Picture{width, 1, std::vector<engine::Color32>(width)}.SavePng(FileAt(path + ".png"));
    }
    // entries is the inside of a JSON array: the objects with commas between them, but without the
    // brackets.
    void OpenWithIndex(const std::string& entries) const {
        Write(UnitMetaDataIndex::c_path, R"({"asset": "UnitMetaDataIndex", "m_unitMetaData": [)" + entries + "]}");
        engine::Content::Open(m_folder);
    }

    const std::filesystem::path m_folder = engine::DataFolder::Path() / "content";
};

TEST_F(CardArtTest, EachPictureComesFromItsBundleAndAgainAfterItWasUnloaded) {
    // The same file name in three folders, with 1, 2 and 3 pixels, so that a mix-up of folders
    // shows in the count.
    Paint("units/cards/hero", 1);
    Paint("events/hero", 2);
    Paint("units/mini_cards/hero", 3);
    // "hero" is listed twice, and the later entry, the one with pictures, has to win. Its ability
    // picture comes from "events" because the entry names that bundle. "plain" has an entry
    // without picture names, so its data is found but its sprite is null, whereas "nobody" has no
    // data at all.
    OpenWithIndex(R"({"m_unitId": "hero"}, {"m_unitId": "plain"},
        {"m_unitId": "hero", "m_cardSpriteName": "hero", "m_miniCardSpriteName": "hero",
         "m_abilityCardSpriteName": "hero", "m_abilityCardAssetBundle": "events"})");
    UnitMetaDataIndex& index = *UnitMetaDataIndex::Instance();
    EXPECT_FALSE(index.GetUnitMetaData("nobody"));
    EXPECT_FALSE(index.GetUnitMetaData("plain")->GetCardSprite());

    UnitMetaDataIndex::UnitMetaData& hero = *index.GetUnitMetaData("hero");
    const auto pixelsOf = [](const engine::Sprite* sprite) {
        return sprite ? sprite->GetTexture()->DrawnPixels().pixels.size() : 0;
    };
    // The second round starts after everything was unloaded, so the sprites have to be loaded
    // anew. hero is still the reference taken before, so the entry itself must outlast the
    // unloading.
    for (int time = 0; time < 2; ++time) {
        EXPECT_EQ(pixelsOf(hero.GetCardSprite()), 1u) << "of the later entry";
        EXPECT_EQ(pixelsOf(hero.GetAbiltyCardSprite()), 2u);
        EXPECT_EQ(pixelsOf(hero.GetMiniCardSprite()), 3u);
        index.ClearSpriteCacheAndUnload();
    }
}

TEST_F(CardArtTest, TheCheckNamesCardsWithoutDeckPictureOrSentence) {
    // "whole" has all that is asked for and "bare" lacks a deck, its pictures and a sentence.
    // "arrow" has no collectableState and must not be reported, although it lacks just as much.
    Write("resources/units/definitions", R"({"asset": "DataFile", "data": [
        {"unitId": "whole", "collectableState": "GACHA_DROP", "name": "N", "unitDesc": "D"},
        {"unitId": "bare", "collectableState": "GACHA_DROP", "name": "N"}, {"unitId": "arrow"}]})");
    Write("resources/decks/A", R"({"asset": "DataFile", "data": {"units": [{"unitId": "whole"}]}})");
    Paint("units/cards/whole", 1);
    Paint("units/mini_cards/whole", 1);
    // "bare" does name its pictures, but no such files were painted: a name alone doesn't satisfy
    // the check.
    OpenWithIndex(R"({"m_unitId": "whole", "m_cardSpriteName": "whole", "m_miniCardSpriteName": "whole"},
                     {"m_unitId": "bare", "m_cardSpriteName": "bare", "m_miniCardSpriteName": "bare"})");
    // ElementsAre also fixes the order of the three complaints and allows no further one.
    EXPECT_THAT(CheckCards(), ElementsAre(HasSubstr("\"bare\" is in no deck"), HasSubstr("\"bare\" lacks a picture"),
                                          HasSubstr("\"bare\" has no \"unitDesc\"")));
}

}  // namespace
