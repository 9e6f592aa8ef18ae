#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/canvas/sprite.h"
#include "engine/content/content.h"

// Which pictures each card has. It is small and always there; a picture is loaded when it is first asked for.
class UnitMetaDataIndex : public engine::Asset {
public:
    static void Describe(engine::TypeBuilder<UnitMetaDataIndex>& type);

    // Bundles, and folders of the content.
    static constexpr const char* c_cardsBundle = "units/cards";
    static constexpr const char* c_miniCardsBundle = "units/mini_cards";
    static constexpr const char* c_path = "units/metadata/UnitMetaDataIndex";

    class UnitMetaData {
    public:
        static void Describe(engine::TypeBuilder<UnitMetaData>& type);

        // None where the unit has no such picture.
        engine::Sprite* GetCardSprite();
        engine::Sprite* GetAbiltyCardSprite();
        engine::Sprite* GetMiniCardSprite();
        void ClearSpriteCacheAndUnload();

        std::string m_unitId;
        std::string m_cardSpriteName;
        std::string m_cardAssetBundle;  // empty: that of all cards
        std::string m_abilityCardSpriteName;
        std::string m_abilityCardAssetBundle;
        std::string m_miniCardSpriteName;
        float m_cardYOfsFE = 0;  // how far up the picture lies in the front end
        float m_cardYOfsHUDAbility = 0;

    private:
        engine::Ref<engine::Sprite> m_cardSpriteCached;
        engine::Ref<engine::Sprite> m_abilityCardSpriteCached;
        engine::Ref<engine::Sprite> m_miniCardSpriteCached;
    };

    static UnitMetaDataIndex* Instance();  // the installed one, else the content's own; maybe none
    void Init();                           // installs it

    UnitMetaData* GetUnitMetaData(std::string_view unitId);  // none: the unit has no art
    void ClearSpriteCacheAndUnload();

private:
    void BuildLookupTable();

    std::vector<UnitMetaData> m_unitMetaData;
    std::map<std::string, std::size_t, std::less<>> m_lookupTable;  // places in that list
};
