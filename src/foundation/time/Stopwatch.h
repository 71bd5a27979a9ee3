// Measures real time. Can be paused.
#pragma once

#include "foundation/time/Clock.h"

namespace qorv {

class Stopwatch {
 public:
  static Stopwatch Started() {
    Stopwatch result;
    result.Start();
    return result;
  }

  // Starts or resumes the measurement.
  void Start() {
    if (!m_runs) m_start = Clock::Real();
    m_runs = true;
  }
  void Stop() {
    m_passed = Seconds();
    m_runs = false;
  }
  void Reset() { *this = {}; }
  void Restart() { *this = Started(); }

  bool Runs() const { return m_runs; }
  double Seconds() const { return m_passed + (m_runs ? Clock::Real() - m_start : 0); }
  double Milliseconds() const { return Seconds() * 1000; }

 private:
  double m_passed = 0;
  double m_start = 0;
  bool m_runs = false;
};

}  // namespace qorv
