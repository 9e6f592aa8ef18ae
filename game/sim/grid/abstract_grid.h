#pragma once

#include <cmath>
#include <cstdint>
#include <vector>

#include "engine/base/error.h"
#include "engine/base/math.h"
#include "engine/fixed/fixed.h"
#include "engine/fixed/fixed_vector.h"
#include "engine/objects/component.h"

// How far authoring tools let a grid be edited. The game never reads it.
enum class GridEditMode { EditGrid, Locked, LockedAndHidden };
const engine::EnumTable& EnumTableOf(GridEditMode);

// Square tiles on the arena's ground, counted along x and z from a corner. The authored tiles belong to the content;
// the match changes a live copy. T is a plain tile with `T Clone() const`.
template <class T>
class AbstractGrid : public engine::Component {
public:
    void OnCreated() override { InitMap(); }

    // Fills in missing authored tiles and makes fresh live ones.
    virtual void InitMap() {
        if (m_internalGridSerialised.size() != TileCount()) {
            m_internalGrid.clear();
            m_internalGridSerialised.resize(TileCount());
            for (int x = 0; x < m_width; ++x) {
                for (int y = 0; y < m_height; ++y) m_internalGridSerialised[Index(x, y)] = ConstructTileAtCoords(x, y);
            }
        }
        OnInit();
        m_internalGrid.clear();
        m_internalGrid.reserve(m_internalGridSerialised.size());
        for (const T& tile : m_internalGridSerialised) m_internalGrid.push_back(tile.Clone());
    }

    // --- Tiles
    std::vector<T>& InternalGrid() { return m_internalGrid; }
    const std::vector<T>& InternalGrid() const { return m_internalGrid; }
    int Width() const { return m_width; }
    int Height() const { return m_height; }
    bool Contains(int x, int y) const { return x >= 0 && y >= 0 && x < m_width && y < m_height; }
    T* GetTileAt(int x, int y) { return Contains(x, y) ? &m_internalGrid[Index(x, y)] : nullptr; }
    const T* GetTileAt(int x, int y) const { return Contains(x, y) ? &m_internalGrid[Index(x, y)] : nullptr; }
    const T& GetTileAtClamped(int x, int y) const {
        return m_internalGrid[Index(std::clamp(x, 0, m_width - 1), std::clamp(y, 0, m_height - 1))];
    }

    // --- Places in the simulation: half a cell below the corner still is tile 0
    void WorldToTileCoords_Fixed(Fixed x, Fixed z, int& tx, int& ty) const {
        tx = wrapping::Divide(wrapping::Subtract(x.RawValue, m_origin.x.RawValue), m_cellSize.RawValue);
        ty = wrapping::Divide(wrapping::Subtract(z.RawValue, m_origin.y.RawValue), m_cellSize.RawValue);
    }
    FixedVec2 Origin() const { return m_origin; }
    Fixed CellSize() const { return m_cellSize; }
    FixedVec2 GetExtentsMaxFixed() const { return FixedVec2(m_cellSize * m_width, m_cellSize * m_height); }

    // --- Places for what is shown and for the computer opponent
    void WorldToTileCoords(float x, float z, int& tx, int& ty) const {
        tx = static_cast<int>(std::floor((x - m_originFloat.x) / Cell()));
        ty = static_cast<int>(std::floor((z - m_originFloat.z) / Cell()));
    }
    void GetTileCoords(float x, float z, int& tx, int& ty) const { WorldToTileCoords(x, z, tx, ty); }
    void TileToWorldCoords(int tx, int ty, float& x, float& z) const {  // the tile's centre
        x = (static_cast<float>(tx) + 0.5f) * Cell() + m_originFloat.x;
        z = (static_cast<float>(ty) + 0.5f) * Cell() + m_originFloat.z;
    }
    bool IsPointWithinGrid(engine::Vec3 pos) const {
        const engine::Vec3 offset = pos - m_originFloat;
        return offset.x >= 0 && offset.z >= 0 && offset.x < GetExtentsMax().x && offset.z < GetExtentsMax().y;
    }
    // Measured from the corner, which callers add themselves.
    engine::Vec2 GetExtentsMin() const { return {}; }
    engine::Vec2 GetExtentsMax() const {
        return {Cell() * static_cast<float>(m_width), Cell() * static_cast<float>(m_height)};
    }
    engine::Vec2 GetCenter() const { return GetExtentsMax() * 0.5f; }

protected:
    virtual T ConstructTileAtCoords(int tx, int ty) const = 0;
    virtual void OnInit() {}

    // Names the stored fields for a concrete grid's description.
    template <class Grid>
    static void DescribeGrid(engine::TypeBuilder<Grid>& type) {
        ENGINE_FIELDS(m_internalGridSerialised, m_width, m_height, m_cellSize, m_origin, m_originFloat, m_editMode);
        type.AfterLoad(&AbstractGrid::CheckSizes);
    }
    void CheckSizes() {
        if (m_width < 0 || m_height < 0) throw engine::Error("a grid has no fewer than 0 tiles");
        if (m_cellSize <= Fixed::Zero) throw engine::Error("m_cellSize must be above 0");
    }

    std::size_t TileCount() const { return static_cast<std::size_t>(m_width) * static_cast<std::size_t>(m_height); }
    std::size_t Index(int x, int y) const {
        return static_cast<std::size_t>(x) + static_cast<std::size_t>(y) * m_width;
    }
    float Cell() const { return m_cellSize.FloatValue(); }

    std::vector<T> m_internalGrid;            // live
    std::vector<T> m_internalGridSerialised;  // authored
    int m_width = 0;
    int m_height = 0;
    Fixed m_cellSize = Fixed::One;
    FixedVec2 m_origin;
    engine::Vec3 m_originFloat;  // the same corner
    GridEditMode m_editMode = GridEditMode::EditGrid;
};
