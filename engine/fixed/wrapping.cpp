#include "engine/fixed/wrapping.h"

void wrapping::RaiseDivisionByZero() {
    throw ArithmeticError("Division by zero");
}
