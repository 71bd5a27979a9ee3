#include "foundation/math/MathUtility.h"

#include <cmath>

#include "foundation/math/Chance.h"

namespace qorv {

namespace {

constexpr float c_toRadians = 0.017453292f;
constexpr float c_toDegrees = 57.29578f;

float FullTurn(float a_angle) {
  return std::fmod(std::fmod(a_angle, 360.0f) + 360.0f, 360.0f);
}

template <class T>
T Ease(float a_fT, T a_fStart, T a_fDelta, float a_fDuration) {
  float t = MathUtility::Clamp(a_fT, 0.0f, a_fDuration) / (a_fDuration * 0.5f);
  if (t < 1) return a_fStart + a_fDelta / 2.0f * t * t * t;
  t -= 2;
  return a_fStart + a_fDelta / 2.0f * (t * t * t + 2);
}

}  // namespace

bool MathUtility::AngleBetween(float angle, float A, float B) {
  const float a = FullTurn(angle), b = FullTurn(A), c = FullTurn(B);
  return b < c ? b <= a && a <= c : a >= b || a <= c;
}

float MathUtility::CosFromDegrees(float angle) {
  return std::cos(angle * c_toRadians);
}
float MathUtility::DegreesFromCos(float cos) {
  return std::acos(cos) * c_toDegrees;
}

Vector3 MathUtility::VecLimitDeviationAngleUtility(bool insideOrOutside, Vector3 source, float cosineOfConeAngle,
                                                   Vector3 basis) {
  const float length = source.Magnitude();
  if (length == 0) return source;
  const float cosine = Dot(source / length, basis);
  if (insideOrOutside ? cosine >= cosineOfConeAngle : cosine <= cosineOfConeAngle) return source;
  const Vector3 side = PerpendicularComponent(source, basis).Normalized();
  const float sine = std::sqrt(1 - cosineOfConeAngle * cosineOfConeAngle);
  return (basis * cosineOfConeAngle + side * sine) * length;
}

Vector3 MathUtility::RandomUnitVectorOnXZPlane() {
  const float angle = Chance::Between(0, 360) * c_toRadians;
  return {std::sin(angle), 0, std::cos(angle)};
}

Vector3 MathUtility::SphericalWrapAround(Vector3 source, Vector3 center, float radius) {
  const Vector3 offset = source - center;
  const float distance = offset.Magnitude();
  return distance > radius ? source + offset / distance * radius * -2.0f : source;
}

float MathUtility::EaseInOutCubic(float a_fT, float a_fStart, float a_fDelta, float a_fDuration) {
  return Ease(a_fT, a_fStart, a_fDelta, a_fDuration);
}
Vector3 MathUtility::EaseInOutCubic(float a_fT, Vector3 a_fStart, Vector3 a_fDelta, float a_fDuration) {
  return Ease(a_fT, a_fStart, a_fDelta, a_fDuration);
}

float MathUtility::PointToSegmentDistance(Vector3 point, Vector3 ep0, Vector3 ep1, Vector3 segmentNormal,
                                          float segmentLength, Vector3& chosen, float& projection) {
  projection = Dot(segmentNormal, point - ep0);
  if (projection < 0) {
    chosen = ep0;
    projection = 0;
  } else if (projection > segmentLength) {
    chosen = ep1;
    projection = segmentLength;
  } else {
    chosen = ep0 + segmentNormal * projection;
  }
  return Distance(point, chosen);
}

float MathUtility::PointToSegmentDistance(Vector3 point, Vector3 ep0, Vector3 ep1, Vector3 segmentNormal,
                                          float segmentLength, Vector3& chosen) {
  float projection;
  return PointToSegmentDistance(point, ep0, ep1, segmentNormal, segmentLength, chosen, projection);
}
float MathUtility::PointToSegmentDistance(Vector3 point, Vector3 ep0, Vector3 ep1, Vector3 segmentNormal,
                                          float segmentLength, float& projection) {
  Vector3 chosen;
  return PointToSegmentDistance(point, ep0, ep1, segmentNormal, segmentLength, chosen, projection);
}

float MathUtility::PointToSegmentDistance(Vector3 point, Vector3 ep0, Vector3 ep1, Vector3& chosen, float& projection) {
  const float length = Distance(ep0, ep1);
  return PointToSegmentDistance(point, ep0, ep1, (ep1 - ep0) * (1 / length), length, chosen, projection);
}
float MathUtility::PointToSegmentDistance(Vector3 point, Vector3 ep0, Vector3 ep1, Vector3& chosen) {
  float projection;
  return PointToSegmentDistance(point, ep0, ep1, chosen, projection);
}
float MathUtility::PointToSegmentDistance(Vector3 point, Vector3 ep0, Vector3 ep1, float& projection) {
  Vector3 chosen;
  return PointToSegmentDistance(point, ep0, ep1, chosen, projection);
}

}  // namespace qorv
