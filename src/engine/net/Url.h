// Web addresses: whether a text is one, its parts, and references resolved against a base (RFC 3986). Beside it the
// escaping of values inside addresses and forms.
#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace qorv {

// Letters, digits, "-", "_", "." and "*" stand, a blank becomes "+", every other byte of the UTF-8 text "%XX".
std::string EscapeUrl(std::string_view a_text);
// The reverse; a "%" without two hexadecimal digits stays.
std::string UnescapeUrl(std::string_view a_text);

class Url {
 public:
  // An absolute address, or none. Characters that an address may not hold are escaped, scheme and host become
  // lower-case, a port that the scheme implies and "." and ".." in the path go.
  static std::optional<Url> Parse(std::string_view a_text);

  // The address that a reference on a page of this address leads to; none when it leads to no valid address.
  std::optional<Url> Resolve(std::string_view a_reference) const;

  bool IsWeb() const { return m_scheme == "http" || m_scheme == "https"; }
  const std::string& Scheme() const { return m_scheme; }  // "https"
  std::string Authority() const;                          // "user@host:8080", mostly just the host
  std::string Host() const;                               // "host", "[::1]"
  const std::string& Path() const { return m_path; }      // "/r1/Root.ab"
  std::string FileName() const;                           // "Root.ab", unescaped; empty when the path ends in "/"
  const std::string& Query() const { return m_query; }    // "?a=1", empty without one

  // Scheme, host and path: what may be shown and logged.
  std::string WithoutQuery() const;
  std::string Text() const;

 private:
  struct Parts;
  static std::optional<Url> Make(const Parts& a_parts);

  std::string m_scheme;
  std::string m_authority;  // with its "//", empty when the address has none ("mailto:")
  std::string m_path;
  std::string m_query;
  std::string m_fragment;
};

}  // namespace qorv
