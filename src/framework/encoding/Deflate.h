#pragma once
#include <string>
#include <string_view>

namespace quillon {

// Raw DEFLATE streams, without any header or sum.

/// No text of the game comes near this size; a stream that does is refused before it fills the memory.
inline constexpr std::size_t LargestInflated = 64 << 20;

std::string Deflate(std::string_view bytes);
/// Throws a runtime_error for what is damaged, cut off or too large.
std::string Inflate(std::string_view stream, std::size_t largest = LargestInflated);

// The same with the header and sum of gzip, as servers send it.
std::string Gzip(std::string_view bytes);
std::string Gunzip(std::string_view stream, std::size_t largest = LargestInflated);

}  // namespace quillon
