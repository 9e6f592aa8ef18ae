#pragma once

#include "engine/base/math.h"

namespace QM {

struct CubicPolynomial {
    float c0 = 0, c1 = 0, c2 = 0, c3 = 0;

    // Through x0 at 0 and x1 at 1, with tangents t0 and t1 there.
    static constexpr CubicPolynomial Through(float x0, float x1, float t0, float t1) {
        return {x0, t0, -3 * x0 + 3 * x1 - 2 * t0 - t1, 2 * x0 - 2 * x1 + t0 + t1};
    }
    constexpr float Eval(float t) const { return c0 + t * (c1 + t * (c2 + t * c3)); }
};

// A smooth path from the second to the third of four points, for t from 0 to 1.
class CatmullRomSpline {
public:
    void InitCatmullRom(engine::Vec3 v0, engine::Vec3 v1, engine::Vec3 v2, engine::Vec3 v3);
    void InitNonuniformCatmullRom(engine::Vec3 v0, engine::Vec3 v1, engine::Vec3 v2, engine::Vec3 v3, float dt0,
                                  float dt1, float dt2);
    // Without loops or cusps, however unevenly the points lie.
    void InitCentripetalCR(engine::Vec3 v0, engine::Vec3 v1, engine::Vec3 v2, engine::Vec3 v3);

    engine::Vec3 Eval(float fT) const { return {m_px.Eval(fT), m_py.Eval(fT), m_pz.Eval(fT)}; }

private:
    void Init(engine::Vec3 from, engine::Vec3 to, engine::Vec3 tangentFrom, engine::Vec3 tangentTo);

    CubicPolynomial m_px, m_py, m_pz;
};

}  // namespace QM
