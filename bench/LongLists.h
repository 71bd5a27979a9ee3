// Measures a screen with a long list: opening it, the frames until it is filled, scrolling through the whole list,
// doing nothing, and closing it. Adds the milliseconds of the longest frame of each part to the results of the
// benchmark.
//
// Targets: no frame takes longer than 16 ms, and the screen opens within 500 ms.
#pragma once

#include <benchmark/benchmark.h>

#include <functional>

namespace qorv {

class SceneObject;

// The amounts of a player who has played for years.
constexpr int32_t c_heavyLetters = 1000;
constexpr int32_t c_heavyFriends = 500;
constexpr int32_t c_heavyMessages = 5000;
constexpr int32_t c_heavyCrystals = 300;

// `a_open` opens the screen and returns it. Each run opens it again.
void MeasureList(benchmark::State& a_state, const std::function<SceneObject*()>& a_open);

}  // namespace qorv
