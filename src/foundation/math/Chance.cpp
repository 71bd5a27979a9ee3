#include "foundation/math/Chance.h"

#include <cstdlib>
#include <mutex>
#include <random>

namespace qorv {
namespace {

std::mutex s_lock;

uint64_t FirstSeed() {
  const char* seed = std::getenv("QORV_SEED");
  return seed ? std::strtoull(seed, nullptr, 10) : std::random_device()();
}

std::mt19937_64& Generator() {
  static std::mt19937_64 generator{FirstSeed()};
  return generator;
}

uint64_t Draw() {
  std::lock_guard lock(s_lock);
  return Generator()();
}

}  // namespace

int Chance::Integer(int a_from, int a_end) {
  if (a_from >= a_end) return a_from;
  uint64_t count = static_cast<uint64_t>(int64_t{a_end} - a_from);
  return static_cast<int>(a_from + static_cast<int64_t>(Draw() % count));
}

float Chance::Between(float a_from, float a_to) {
  float part = static_cast<float>(Draw() >> 40) / static_cast<float>(1 << 24);
  return a_from + (a_to - a_from) * part;
}

void Chance::Seed(uint64_t a_seed) {
  std::lock_guard lock(s_lock);
  Generator().seed(a_seed);
}

}  // namespace qorv
