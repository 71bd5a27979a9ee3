// Sets a bool for as long as this object lives. A routine that holds one on its stack clears the bool however the
// routine ends: also when it throws and when it is stopped.
//
//   const Busy busy(m_isSaving);
#pragma once

namespace qorv {

class Busy {
 public:
  explicit Busy(bool& a_mark) : m_mark(a_mark) { m_mark = true; }
  ~Busy() { m_mark = false; }
  Busy(const Busy&) = delete;
  Busy& operator=(const Busy&) = delete;

 private:
  bool& m_mark;
};

}  // namespace qorv
