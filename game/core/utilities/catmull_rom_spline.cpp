/*
 * Builds one cubic per axis for the stretch between the middle two of four points. The public
 * setups differ in how they choose the tangents, and each ends in Init, which fills the
 * polynomials that Eval reads.
 */
#include "game/core/utilities/catmull_rom_spline.h"

namespace QM {

using engine::Vec3;

void CatmullRomSpline::Init(Vec3 from, Vec3 to, Vec3 tangentFrom, Vec3 tangentTo) {
    m_px = CubicPolynomial::Through(from.x, to.x, tangentFrom.x, tangentTo.x);
    m_py = CubicPolynomial::Through(from.y, to.y, tangentFrom.y, tangentTo.y);
    m_pz = CubicPolynomial::Through(from.z, to.z, tangentFrom.z, tangentTo.z);
}

void CatmullRomSpline::InitCatmullRom(Vec3 v0, Vec3 v1, Vec3 v2, Vec3 v3) {
    Init(v1, v2, (v2 - v0) * 0.5f, (v3 - v1) * 0.5f);
}

void CatmullRomSpline::InitNonuniformCatmullRom(Vec3 v0, Vec3 v1, Vec3 v2, Vec3 v3, float dt0, float dt1, float dt2) {
    const Vec3 middle = (v2 - v1) / dt1;
    const Vec3 tangentFrom = (v1 - v0) / dt0 - (v2 - v0) / (dt0 + dt1) + middle;
    const Vec3 tangentTo = middle - (v3 - v1) / (dt1 + dt2) + (v3 - v2) / dt2;
    // The tangents are per unit of dt, but Eval runs from 0 to 1 over the whole stretch, hence the
    // factor dt1.
    Init(v1, v2, tangentFrom * dt1, tangentTo * dt1);
}

void CatmullRomSpline::InitCentripetalCR(Vec3 v0, Vec3 v1, Vec3 v2, Vec3 v3) {
    constexpr float kShortest = 0.0001f;
    float dt0 = std::sqrt(Length(v1 - v0));
    float dt1 = std::sqrt(Length(v2 - v1));
    float dt2 = std::sqrt(Length(v3 - v2));
    // Coinciding points would cause a division by zero. dt1 comes first because the other two
    // borrow it.
    if (dt1 < kShortest) dt1 = 1;
    if (dt0 < kShortest) dt0 = dt1;
    if (dt2 < kShortest) dt2 = dt1;
    InitNonuniformCatmullRom(v0, v1, v2, v3, dt0, dt1, dt2);
}

}  // namespace QM
