/*
 * Implements the language port's defaults by forwarding to QVLocale and AssetFactory; if the
 * instance needed does not exist, the current code is "en_US" and a requested change does nothing.
 */
#include "localisation/ports/LocalePort.h"

#include "assets/AssetFactory.h"
#include "localisation/LocaleRegistry.h"
#include "localisation/QVLocale.h"

namespace qorv {

Event<> LocalePort::OnLocaleChanged;

std::string LocalePort::CurrentCode() const {
  const QVLocale* locale = QVLocale::Instance();
  return locale && locale->LocIsoCode() ? std::string(locale->LocIsoCode()->QVIsoCode()) : "en_US";
}

bool LocalePort::SetLocalePreference(const std::string& a_code) {
  AssetFactory* assets = AssetFactory::Instance();
  const LocaleRegistry choices = AssetFactory::GetLocaleChoices();
  // Looks the code up among the supported languages and passes on the culture code of the entry
  // found, so an unsupported one never reaches AssetFactory.
  const LocIsoCode* chosen = choices.FindByIsoCode(LocIsoCode::FromCultureCode(a_code).QVIsoCode());
  return assets && chosen && assets->SetLocalePreference(chosen->CultureCode());
}

void LocalePort::TryChangeLocale(const std::string& a_code) {
  if (QVLocale* locale = QVLocale::Instance()) locale->SetLocale(LocIsoCode::FromCultureCode(a_code));
}

LocalePort& LocalePort::None() {
  static LocalePort none;
  return none;
}

}  // namespace qorv
