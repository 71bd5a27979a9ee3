#include "engine/net/Url.h"

#include <algorithm>
#include <charconv>

#include "foundation/text/Letters.h"

namespace qorv {
namespace {

bool IsLetter(char c) {
  return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z');
}
bool IsDigit(char c) {
  return c >= '0' && c <= '9';
}
bool IsOneOf(char c, std::string_view a_set) {
  return a_set.find(c) != std::string_view::npos;
}

void AppendEscaped(std::string& a_text, char a_byte) {
  constexpr char digits[] = "0123456789ABCDEF";
  auto byte = static_cast<unsigned char>(a_byte);
  a_text += {'%', digits[byte >> 4], digits[byte & 15]};
}

// Returns the byte that is escaped at a_at, where a "%" stands, or -1 if the escape is invalid.
int EscapedByte(std::string_view a_text, size_t a_at) {
  unsigned value = 0;
  if (a_at + 2 >= a_text.size()) return -1;
  const char* first = a_text.data() + a_at + 1;
  return std::from_chars(first, first + 2, value, 16).ptr == first + 2 ? static_cast<int>(value) : -1;
}

// Escapes all characters that are not allowed in a URL. Existing escapes are kept.
std::string Clean(std::string_view a_text) {
  std::string text;
  for (size_t i = 0; i < a_text.size(); ++i) {
    char c = a_text[i];
    bool stands =
        c == '%' ? EscapedByte(a_text, i) >= 0 : IsLetter(c) || IsDigit(c) || IsOneOf(c, "-._~:/?#[]@!$&'()*+,;=");
    if (stands) {
      text += c;
    } else {
      AppendEscaped(text, c);
    }
  }
  return text;
}

std::string Unescape(std::string_view a_text, char a_plus) {
  std::string text;
  text.reserve(a_text.size());
  for (size_t i = 0; i < a_text.size(); ++i) {
    int byte = a_text[i] == '%' ? EscapedByte(a_text, i) : -1;
    if (byte >= 0) {
      text += static_cast<char>(byte);
      i += 2;
    } else {
      text += a_text[i] == '+' ? a_plus : a_text[i];
    }
  }
  return text;
}

std::string WithoutDots(std::string_view a_path) {
  std::string path;
  while (!a_path.empty()) {
    size_t end = std::min(a_path.find('/', 1), a_path.size());
    std::string_view segment = a_path.substr(0, end);
    bool last = end == a_path.size();
    a_path.remove_prefix(end);
    if (segment == "/..") path.erase(std::min(path.rfind('/'), path.size()));
    if (segment != "/." && segment != "/..") {
      path += segment;
    } else if (last) {
      path += '/';
    }
  }
  return path;
}

struct AuthorityParts {
  std::string_view user;  // including the "@"
  std::string_view host;
  std::string_view port;  // including the ":"
};

AuthorityParts Split(std::string_view a_authority) {
  if (a_authority.starts_with("//")) a_authority.remove_prefix(2);
  AuthorityParts parts;
  parts.user = a_authority.substr(0, a_authority.rfind('@') + 1);
  parts.host = a_authority.substr(parts.user.size());
  size_t colon = parts.host.rfind(':');
  if (colon != std::string_view::npos && colon >= parts.host.rfind(']') + 1) {
    parts.port = parts.host.substr(colon);
    parts.host.remove_suffix(parts.port.size());
  }
  return parts;
}

bool IsHost(std::string_view a_host) {
  if (a_host.starts_with('[')) {
    return a_host.size() > 2 && a_host.find_first_not_of("0123456789abcdefABCDEF:.", 1) == a_host.size() - 1 &&
           a_host.back() == ']';
  }
  // Non-ASCII host names are left to the DNS lookup.
  return !a_host.empty() && std::all_of(a_host.begin(), a_host.end(), [](char c) {
    return IsLetter(c) || IsDigit(c) || IsOneOf(c, "-._~") || static_cast<unsigned char>(c) >= 0x80;
  });
}

bool IsPort(std::string_view a_port) {
  unsigned number = 0;
  if (a_port.size() < 2) return true;
  auto [end, error] = std::from_chars(a_port.data() + 1, a_port.data() + a_port.size(), number);
  return error == std::errc() && end == a_port.data() + a_port.size() && number <= 65535;
}

}  // namespace

std::string EscapeUrl(std::string_view a_text) {
  std::string text;
  text.reserve(a_text.size());
  for (char c : a_text) {
    if (IsLetter(c) || IsDigit(c) || IsOneOf(c, "-_.*")) {
      text += c;
    } else if (c == ' ') {
      text += '+';
    } else {
      AppendEscaped(text, c);
    }
  }
  return text;
}

std::string UnescapeUrl(std::string_view a_text) {
  return Unescape(a_text, ' ');
}

// The five components of a URL reference with their delimiters, split as in RFC 3986, appendix B. Missing components
// are empty. An authority that is present but empty is "//".
struct Url::Parts {
  explicit Parts(std::string_view a_text) {
    size_t colon = a_text.find_first_of(":/?#");
    if (colon != std::string_view::npos && colon > 0 && a_text[colon] == ':') {
      scheme = a_text.substr(0, colon);
      a_text.remove_prefix(colon + 1);
    }
    if (a_text.starts_with("//")) authority = Take(a_text, a_text.find_first_of("/?#", 2));
    path = Take(a_text, a_text.find_first_of("?#"));
    query = Take(a_text, a_text.find('#'));
    fragment = a_text;
  }

  static std::string_view Take(std::string_view& a_text, size_t a_end) {
    std::string_view part = a_text.substr(0, a_end);
    a_text.remove_prefix(part.size());
    return part;
  }

  std::string_view scheme, authority, path, query, fragment;
};

std::optional<Url> Url::Make(const Parts& a_parts) {
  std::string_view scheme = a_parts.scheme;
  bool named = !scheme.empty() && IsLetter(scheme[0]) && std::all_of(scheme.begin(), scheme.end(), [](char c) {
    return IsLetter(c) || IsDigit(c) || IsOneOf(c, "+-.");
  });
  if (!named) return std::nullopt;

  Url url;
  url.m_scheme = ToLower(scheme);
  if (!a_parts.authority.empty()) {
    auto [user, host, port] = Split(a_parts.authority);
    if ((url.IsWeb() || !host.empty()) && !IsHost(host)) return std::nullopt;
    if (!IsPort(port)) return std::nullopt;
    bool implied =
        port == ":" || (url.m_scheme == "http" && port == ":80") || (url.m_scheme == "https" && port == ":443");
    url.m_authority = "//" + Clean(user) + ToLower(host);
    if (!implied) url.m_authority += port;
    url.m_path = WithoutDots(Clean(a_parts.path));
  } else {
    if (url.IsWeb()) return std::nullopt;
    url.m_path = Clean(a_parts.path);
  }
  if (url.IsWeb() && url.m_path.empty()) url.m_path = "/";
  url.m_query = Clean(a_parts.query);
  url.m_fragment = Clean(a_parts.fragment);
  return url;
}

std::optional<Url> Url::Parse(std::string_view a_text) {
  return Make(Parts(a_text));
}

std::optional<Url> Url::Resolve(std::string_view a_reference) const {
  Parts reference(a_reference);
  if (!reference.scheme.empty()) return Make(reference);
  reference.scheme = m_scheme;
  if (!reference.authority.empty()) return Make(reference);
  reference.authority = m_authority;
  std::string path = m_path;
  if (reference.path.empty()) {
    if (reference.query.empty()) reference.query = m_query;
  } else if (reference.path.starts_with('/')) {
    path = reference.path;
  } else {
    path.erase(path.rfind('/') + 1);
    if (path.empty()) path = "/";
    path += reference.path;
  }
  reference.path = path;
  return Make(reference);
}

std::string Url::Authority() const {
  return m_authority.substr(std::min<size_t>(2, m_authority.size()));
}

std::string Url::Host() const {
  return std::string(Split(m_authority).host);
}

bool Url::IsThisDevice() const {
  const std::string host = Host();
  return host == "localhost" || host == "[::1]" || host.starts_with("127.");
}

std::string Url::FileName() const {
  return Unescape(std::string_view(m_path).substr(m_path.rfind('/') + 1), '+');
}

std::string Url::WithoutQuery() const {
  auto [user, host, port] = Split(m_authority);
  return m_scheme + (m_authority.empty() ? ":" : "://") + std::string(host) + std::string(port) + m_path;
}

std::string Url::Text() const {
  return m_scheme + ":" + m_authority + m_path + m_query + m_fragment;
}

}  // namespace qorv
