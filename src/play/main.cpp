#include <cstdio>
#include "engine/vectors.h"
int main() { std::puts(Vantrell::NOX::Vector2D::One.ToString().c_str()); }
