#pragma once

#include "engine/objects/component.h"
#include "engine/shown/pictures/texture.h"
#include "engine/types/gradient.h"
#include "engine/types/type_info.h"

// A place along a gradient, for content to read.
class GradientProgressPicker : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<GradientProgressPicker>& type);

    float GetProgressValue() const { return m_gradientProgressValue; }
    void RandomiseProgressValue();

private:
    float m_gradientProgressValue = 0;
};

// Keeps a gradient beside the texture that was made of it.
class GradientCreator : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<GradientCreator>& type);

    engine::Ref<engine::Texture> m_textureProp;
    engine::Gradient m_gradient;
};
