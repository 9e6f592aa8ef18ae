#include "game/meta/store/ui/page/store_section_configuration.h"

void StoreSectionConfiguration::Describe(engine::TypeBuilder<StoreSectionConfiguration>& type) {
    using Look = StoreSectionConfiguration;
    type.Class<DataBindingView>("StoreSectionConfiguration");
    ENGINE_FIELDS(m_headerColour, m_primeTimeHeaderColour, m_primeTimeHeaderEdgeColour, m_primeTimeBckgGradientColour,
                  m_headerSprite, m_cometHeaderSprite, m_headerHeight);
    type.Member("SectionStyle", &Look::Style);
    type.Member("HeaderColour", &Look::HeaderColour);
    type.Member("HeaderEdgeColour", [](const Look& look) { return look.m_primeTimeHeaderEdgeColour; });
    type.Member("BackgroundGradientColour", [](const Look& look) { return look.m_primeTimeBckgGradientColour; });
    type.Member("HeaderSprite", &Look::HeaderSprite);
}

void StoreSectionConfiguration::SetSectionStyle(SectionStyle style) {
    m_sectionStyle = style;
    RefreshBindings();
}
