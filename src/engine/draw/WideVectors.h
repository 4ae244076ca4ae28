#pragma once
// For the few loops that work on many pixels at once.

// Clang warns that wide vectors are handed over in other registers on newer processors; here all that is inlined.
#pragma clang diagnostic ignored "-Wpsabi"

#define ALWAYS_INLINE inline __attribute__((always_inline))

/// The function is compiled a second time, for processors that take more pixels at once. (Which of the two is chosen
/// before the thread sanitizer has begun, which it doesn't survive.)
#if defined(__x86_64__) && !__has_feature(thread_sanitizer)
#define ALSO_FOR_WIDE_PROCESSORS __attribute__((target_clones("avx2", "default")))
#else
#define ALSO_FOR_WIDE_PROCESSORS
#endif
