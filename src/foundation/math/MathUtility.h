// Single-precision helpers for presentation and steering: ranges of angles, cones, segments, easing. Never used by the
// simulation. Angles are degrees. Zero lengths and durations are the caller's to avoid: they give infinities and NaN.
#pragma once

#include "foundation/math/Compare.h"
#include "foundation/math/Vectors.h"

namespace qorv {

class MathUtility {
 public:
  // Whether the angle lies in the range that grows from A to B, through 0 if need be.
  static bool AngleBetween(float angle, float A, float B);
  // Whether an angle of 0 up to 360 is at most D away from 0; 180 always is.
  static constexpr bool AngleInRange(float A, float D) { return !(A > 180 && A < 360 - D) && !(A < 180 && A > D); }
  static float CosFromDegrees(float angle);
  static float DegreesFromCos(float cos);

  static constexpr Vector3 ParallelComponent(Vector3 source, Vector3 unitBasis) {
    return unitBasis * Dot(source, unitBasis);
  }
  static constexpr Vector3 PerpendicularComponent(Vector3 source, Vector3 unitBasis) {
    return source - ParallelComponent(source, unitBasis);
  }
  // Turns source onto the cone around the unit vector basis when it lies outside (or inside) of it; keeps its length.
  static Vector3 LimitMaxDeviationAngle(Vector3 source, float cosineOfConeAngle, Vector3 basis) {
    return VecLimitDeviationAngleUtility(true, source, cosineOfConeAngle, basis);
  }
  static Vector3 VecLimitDeviationAngleUtility(bool insideOrOutside, Vector3 source, float cosineOfConeAngle,
                                               Vector3 basis);
  static Vector3 RandomUnitVectorOnXZPlane();

  static float BlendIntoAccumulator(float smoothRate, float newValue, float smoothedAccumulator) {
    return Lerp(smoothedAccumulator, newValue, smoothRate);
  }
  static Vector3 BlendIntoAccumulator(float smoothRate, Vector3 newValue, Vector3 smoothedAccumulator) {
    return Lerp(smoothedAccumulator, newValue, smoothRate);
  }
  // What leaves the sphere comes in again at the opposite side.
  static Vector3 SphericalWrapAround(Vector3 source, Vector3 center, float radius);

  static float EaseInOutCubic(float a_fT, float a_fStart, float a_fDelta, float a_fDuration);
  static Vector3 EaseInOutCubic(float a_fT, Vector3 a_fStart, Vector3 a_fDelta, float a_fDuration);

  // The distance to the nearest point of the segment from ep0 to ep1, which is reported as chosen, with its distance
  // from ep0 as projection. segmentNormal is the unit direction of the segment.
  static float PointToSegmentDistance(Vector3 point, Vector3 ep0, Vector3 ep1, Vector3 segmentNormal,
                                      float segmentLength, Vector3& chosen, float& projection);
  static float PointToSegmentDistance(Vector3 point, Vector3 ep0, Vector3 ep1, Vector3 segmentNormal,
                                      float segmentLength, Vector3& chosen);
  static float PointToSegmentDistance(Vector3 point, Vector3 ep0, Vector3 ep1, Vector3 segmentNormal,
                                      float segmentLength, float& projection);
  static float PointToSegmentDistance(Vector3 point, Vector3 ep0, Vector3 ep1, Vector3& chosen, float& projection);
  static float PointToSegmentDistance(Vector3 point, Vector3 ep0, Vector3 ep1, Vector3& chosen);
  static float PointToSegmentDistance(Vector3 point, Vector3 ep0, Vector3 ep1, float& projection);

  static constexpr int IntervalComparison(float x, float lowerBound, float upperBound) {
    return x < lowerBound ? -1 : x > upperBound ? 1 : 0;
  }
  static constexpr float Square(float a_x) { return a_x * a_x; }

  // By the natural order of T; of two equal values the second one.
  template <class T>
  static constexpr T Clamp(T val, T min, T max) {
    if (Compare(val, min) < 0) return min;
    return Compare(val, max) > 0 ? max : val;
  }
  template <class T>
  static constexpr T Max(T a, T b) {
    return Compare(a, b) > 0 ? a : b;
  }
  template <class T>
  static constexpr T Min(T a, T b) {
    return Compare(a, b) < 0 ? a : b;
  }
};

}  // namespace qorv
