#pragma once

#include <string>

#include "engine/canvas/layout_group.h"

// Where one feature's panel goes on the home page: what it shows lies below this object. While nothing there is active,
// it leaves no gap in its row or column.
class HomePlace : public engine::CanvasComponent, public engine::LayoutSource, public engine::LayoutController {
public:
    static void Describe(engine::TypeBuilder<HomePlace>& type);

    // For what content may not name, such as a tool of developers: a template for the place of that name, each time
    // that home is loaded.
    static void Add(const std::string& place, const std::string& path);

    bool IsEmpty() const;
    void KeepRoom(bool keeps);  // also while nothing is there: something is about to come back

    bool IgnoresLayout() const override { return IsEmpty(); }
    void PlaceHorizontally() override {}
    void PlaceVertically() override {}

    void OnCreated() override;

private:
    bool m_keepsRoom = false;
};
