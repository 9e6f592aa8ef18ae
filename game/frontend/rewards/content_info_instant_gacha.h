#pragma once

#include <string>

#include "engine/canvas/image.h"
#include "game/frontend/rewards/content_info_widget.h"

// A chest among other rewards: its picture and its name.
class ContentInfoInstantGacha : public ContentInfoWidget {
public:
    static void Describe(engine::TypeBuilder<ContentInfoInstantGacha>& type);

    void Init(const std::string& gachaBoxId) const;

private:
    engine::Ref<engine::Image> m_contentImage;
};
