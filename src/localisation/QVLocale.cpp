#include "localisation/QVLocale.h"

#include "foundation/logging/Log.h"

namespace qorv {

QORV_DESCRIBE(QVLocale) {}

Event<> QVLocale::OnTextsChanged;
LogSubSystem& QVLocale::SubSys = LogSubSystem::Create("LOCALE", LogLevel::All);

QVLocale::QVLocale() : m_currentLocale(&Culture::Current()), m_isoCode(m_currentLocale->name) {}

bool QVLocale::SetLocale(const qorv::LocIsoCode& a_locale) {
  const Culture* culture = Culture::Find(a_locale.CultureCode());
  if (!culture) return false;
  m_currentLocale = culture;
  Culture::SetCurrent(*culture);
  m_isoCode = a_locale.QVIsoCode();
  m_locIsoCode = a_locale;
  OnTextsChanged.Raise();
  // Passes a copy of the code, because a listener may change the language again.
  OnLocaleChanged.Raise(*culture, std::string(m_isoCode));
  return true;
}

}  // namespace qorv
