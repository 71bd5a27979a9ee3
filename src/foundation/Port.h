// Where inner code calls outward. The inner folder owns a small class of virtual functions, whose own bodies do what is
// right when nobody answers (None is an object of it); an outer folder derives from it and installs its side:
//
//   class LoginPort : public PortOf<LoginPort> { virtual bool HasLoggedIn() const { return false; } ... };
//   if (LoginPort::Get().HasLoggedIn()) ...
//   LoginPort::Installation installed(side);  // for as long as this object lives
#pragma once

namespace qorv {

template <class Port>
class PortOf {
 public:
  static Port& Get() { return s_last ? s_last->m_port : Port::None(); }
  static bool IsInstalled() { return s_last; }

  // The last one that was installed answers; when it goes, the one before does again.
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
