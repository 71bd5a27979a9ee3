#include "engine/types/Describe.h"
#include "foundation/math/Vectors.h"

namespace qorv {

QORV_DESCRIBE_VALUE(Vector2) {
  type.Add("x", &Vector2::x);
  type.Add("y", &Vector2::y);
}
QORV_DESCRIBE_VALUE(Vector3) {
  type.Add("x", &Vector3::x);
  type.Add("y", &Vector3::y);
  type.Add("z", &Vector3::z);
}
QORV_DESCRIBE_VALUE(Vector4) {
  type.Add("x", &Vector4::x);
  type.Add("y", &Vector4::y);
  type.Add("z", &Vector4::z);
  type.Add("w", &Vector4::w);
}
QORV_DESCRIBE_VALUE(Quaternion) {
  type.Add("x", &Quaternion::x);
  type.Add("y", &Quaternion::y);
  type.Add("z", &Quaternion::z);
  type.Add("w", &Quaternion::w);
}
QORV_DESCRIBE_VALUE(Color) {
  type.Add("r", &Color::r);
  type.Add("g", &Color::g);
  type.Add("b", &Color::b);
  type.Add("a", &Color::a);
}
QORV_DESCRIBE_VALUE(Rect) {
  type.Add("x", &Rect::x);
  type.Add("y", &Rect::y);
  type.Add("width", &Rect::width);
  type.Add("height", &Rect::height);
}
QORV_DESCRIBE_VALUE(Bounds) {
  type.Add("center", &Bounds::center);
  type.Add("extents", &Bounds::extents);
}
QORV_DESCRIBE_VALUE(Matrix4x4) {}

}  // namespace qorv
