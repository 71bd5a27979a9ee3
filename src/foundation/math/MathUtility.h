// Single-precision helpers for presentation and steering: ranges of angles, cones, segments, easing. The simulation
// must not use them. Angles are in degrees. Lengths and durations must not be zero, or the results are infinite or NaN.
#pragma once

#include "foundation/math/Compare.h"
#include "foundation/math/Vectors.h"

namespace qorv {

class MathUtility {
 public:
  // True if the angle is in the range from A up to B. The range may cross 0. Always true if A and B are the same angle.
  static bool AngleBetween(float angle, float A, float B);
  // True if the angle A, from 0 up to 360, differs from 0 by at most D. Always true for 180.
  static constexpr bool AngleInRange(float A, float D) { return !(A > 180 && A < 360 - D) && !(A < 180 && A > D); }
  static float CosFromDegrees(float angle);
  static float DegreesFromCos(float cos);

  static constexpr Vector3 ParallelComponent(Vector3 source, Vector3 unitBasis) {
    return unitBasis * Dot(source, unitBasis);
  }
  static constexpr Vector3 PerpendicularComponent(Vector3 source, Vector3 unitBasis) {
    return source - ParallelComponent(source, unitBasis);
  }
  // If source is outside the cone around the unit vector basis, rotates it onto the cone and keeps its length. If
  // insideOrOutside is false, does so for vectors inside the cone.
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
  // Moves a point that has left the sphere to the opposite side.
  static Vector3 SphericalWrapAround(Vector3 source, Vector3 center, float radius);

  static float EaseInOutCubic(float a_fT, float a_fStart, float a_fDelta, float a_fDuration);
  static Vector3 EaseInOutCubic(float a_fT, Vector3 a_fStart, Vector3 a_fDelta, float a_fDuration);

  // Returns the distance from a point to the segment from ep0 to ep1. chosen is the nearest point of the segment, and
  // projection its distance from ep0. segmentNormal is the unit vector from ep0 to ep1.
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

  // These use Compare (math/Compare.h). Max and Min return b if both values are equal.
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
