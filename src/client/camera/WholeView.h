// Where the camera of a fight sees a whole town at once, whatever the shape of the display.
#pragma once

#include <vector>

#include "foundation/math/Vectors.h"

namespace qorv {

class CameraLocation;

// Takes the place so far away, and moves it over the ground, that all these points lie between the bars of the fight,
// and the aims not behind the powers either. It stays as it is if it sees them already, and comes nearer only on
// displays held upright.
void SeeAll(CameraLocation& a_place, const std::vector<Vector3>& a_points, const std::vector<Vector3>& a_aims);

}  // namespace qorv
