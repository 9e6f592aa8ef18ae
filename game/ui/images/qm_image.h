#pragma once

#include "engine/canvas/image.h"

// An image that can repeat the middle of a sliced sprite a whole number of times instead of stretching it.
class QMImage : public engine::Image {
public:
    static void Describe(engine::TypeBuilder<QMImage>& type);

    enum class TileDirection { None, Horizontal, Vertical, Both };
    friend const engine::EnumTable& EnumTableOf(TileDirection);

    void SetTileDirection(TileDirection direction);

protected:
    void BuildMesh(engine::VertexStream& stream) override;

private:
    void GenerateSlicedSpriteCustom(engine::VertexStream& stream) const;
    bool Repeats(TileDirection direction) const {
        return m_tileDirection == direction || m_tileDirection == TileDirection::Both;
    }

    TileDirection m_tileDirection = TileDirection::None;
};
