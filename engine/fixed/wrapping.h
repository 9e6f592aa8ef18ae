#pragma once

#include <cstdint>
#include <stdexcept>

// An operation on simulated numbers that has no result: division by zero, the root of a negative number.
class ArithmeticError : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

// 32-bit integer arithmetic of the simulation: overflow wraps, division truncates toward zero, and dividing by zero
// raises ArithmeticError. Written on unsigned numbers because signed overflow is undefined.
namespace wrapping {

[[noreturn]] void RaiseDivisionByZero();

constexpr std::int32_t Add(std::int32_t a, std::int32_t b) {
    return static_cast<std::int32_t>(static_cast<std::uint32_t>(a) + static_cast<std::uint32_t>(b));
}
constexpr std::int32_t Subtract(std::int32_t a, std::int32_t b) {
    return static_cast<std::int32_t>(static_cast<std::uint32_t>(a) - static_cast<std::uint32_t>(b));
}
constexpr std::int32_t Negate(std::int32_t a) {
    return Subtract(0, a);
}
constexpr std::int32_t Multiply(std::int32_t a, std::int32_t b) {
    return static_cast<std::int32_t>(static_cast<std::uint32_t>(a) * static_cast<std::uint32_t>(b));
}
constexpr std::int32_t ShiftLeft(std::int32_t a, int count) {
    return static_cast<std::int32_t>(static_cast<std::uint32_t>(a) << (count & 31));
}
constexpr std::int32_t Divide(std::int32_t a, std::int32_t b) {
    if (b == 0) RaiseDivisionByZero();
    return b == -1 ? Negate(a) : a / b;
}
constexpr std::int32_t Remainder(std::int32_t a, std::int32_t b) {
    if (b == 0) RaiseDivisionByZero();
    return b == -1 ? 0 : a % b;
}

}  // namespace wrapping
