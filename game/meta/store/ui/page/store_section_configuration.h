#pragma once

#include "engine/canvas/sprite.h"
#include "game/ui/text/data_binding.h"

// How a section of the store looks: as always, as the comets', or in prime time.
class StoreSectionConfiguration : public DataBindingView {
public:
    static void Describe(engine::TypeBuilder<StoreSectionConfiguration>& type);

    enum class SectionStyle { Default, Comet, PrimeTime };
    friend const engine::EnumTable& EnumTableOf(SectionStyle) {
        static constexpr engine::EnumMember members[] = {{"Default", 0}, {"Comet", 1}, {"PrimeTime", 2}};
        static constexpr engine::EnumTable table{"SectionStyle", members};
        return table;
    }

    SectionStyle Style() const { return m_sectionStyle; }
    void SetSectionStyle(SectionStyle style);

private:
    engine::Color HeaderColour() const {
        return m_sectionStyle == SectionStyle::PrimeTime ? m_primeTimeHeaderColour : m_headerColour;
    }
    engine::Ref<engine::Sprite> HeaderSprite() const {
        return m_sectionStyle == SectionStyle::Comet ? m_cometHeaderSprite : m_headerSprite;
    }

    engine::Color m_headerColour, m_primeTimeHeaderColour, m_primeTimeHeaderEdgeColour;
    engine::Color m_primeTimeBckgGradientColour;
    engine::Ref<engine::Sprite> m_headerSprite, m_cometHeaderSprite;
    float m_headerHeight = 0;

    SectionStyle m_sectionStyle = SectionStyle::Default;
};
