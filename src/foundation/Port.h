// A port lets code of an inner layer call code of an outer one. The inner folder declares a small class of virtual
// functions, whose default bodies are used while nothing is installed (Port::None()). An outer folder derives from it
// and installs its implementation:
//
//   class LoginPort : public PortOf<LoginPort> { virtual bool HasLoggedIn() const { return false; } ... };
//   if (LoginPort::Get().HasLoggedIn()) ...
//   LoginPort::Installation installed(implementation);  // for as long as this object lives
#pragma once

namespace qorv {

template <class Port>
class PortOf {
 public:
  static Port& Get() { return s_last ? s_last->m_port : Port::None(); }
  static bool IsInstalled() { return s_last; }
  // The default implementation. Ports with pure virtual functions declare their own.
  static Port& None() {
    static Port s_none;
    return s_none;
  }

  // Get() returns the port that was installed last. When its Installation is destroyed, the previous one takes over
  // again.
  class Installation {
   public:
    explicit Installation(Port& a_port) : m_port(a_port), m_before(s_last) { s_last = this; }
    ~Installation() {
      Installation** place = &s_last;
      while (*place != this) place = &(*place)->m_before;
      *place = m_before;
    }
    Installation(const Installation&) = delete;
    Installation& operator=(const Installation&) = delete;

   private:
    friend PortOf;
    Port& m_port;
    Installation* m_before;
  };

 private:
  static inline Installation* s_last = nullptr;
};

}  // namespace qorv
