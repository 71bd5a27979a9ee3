// Parses URLs and resolves references against a base URL (RFC 3986). EscapeUrl and UnescapeUrl encode values in URLs
// and forms.
#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace qorv {

// Keeps ASCII letters, digits, "-", "_", "." and "*", converts a space to "+" and every other byte of the UTF-8 text to
// "%XX".
std::string EscapeUrl(std::string_view a_text);
// The inverse of EscapeUrl. A "%" that is not followed by two hexadecimal digits is kept.
std::string UnescapeUrl(std::string_view a_text);

class Url {
 public:
  // Returns std::nullopt if the text is not an absolute URL. Normalises it: escapes characters that are not allowed,
  // converts scheme and host to lower case, and removes default ports and the segments "." and ".." of the path.
  static std::optional<Url> Parse(std::string_view a_text);

  // Resolves a reference relative to this URL. Returns std::nullopt if the result is not a valid URL.
  std::optional<Url> Resolve(std::string_view a_reference) const;

  bool IsWeb() const { return m_scheme == "http" || m_scheme == "https"; }
  const std::string& Scheme() const { return m_scheme; }  // "https"
  std::string Authority() const;                          // "user@host:8080", usually only the host
  std::string Host() const;                               // "host", "[::1]"
  bool IsThisDevice() const;                              // "localhost", "127.0.0.1", "[::1]"
  const std::string& Path() const { return m_path; }      // "/r1/Root.ab"
  std::string FileName() const;                           // "Root.ab", unescaped; empty if the path ends with "/"
  const std::string& Query() const { return m_query; }    // "?a=1", or empty

  // Scheme, host and path, without parts that may contain secrets. For display and logs.
  std::string WithoutQuery() const;
  std::string Text() const;

 private:
  struct Parts;
  static std::optional<Url> Make(const Parts& a_parts);

  std::string m_scheme;
  std::string m_authority;  // including the "//"; empty for URLs without an authority ("mailto:")
  std::string m_path;
  std::string m_query;
  std::string m_fragment;
};

}  // namespace qorv
