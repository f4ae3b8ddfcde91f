# How every target of this project is compiled. Nothing of it reaches the programs that use the library.
add_library(zentor_settings INTERFACE)

target_compile_options(zentor_settings INTERFACE
  -Wall -Wextra -Wpedantic -Woverloaded-virtual -Wnon-virtual-dtor -Wcast-qual -Wvla
  $<$<CXX_COMPILER_ID:GNU>:-Wshadow=local>
  $<$<BOOL:${ZENTOR_WERROR}>:-Werror>
  # Single-precision results are the same on every machine: no fused multiply-add behind our back.
  -ffp-contract=off
  # Reports of failed assertions name files as the project does.
  -ffile-prefix-map=${PROJECT_SOURCE_DIR}/=)
target_link_options(zentor_settings INTERFACE -Wl,--as-needed)

if(ZENTOR_SANITIZE)
  target_compile_options(zentor_settings INTERFACE -fsanitize=address,undefined -fno-sanitize-recover=undefined
    -fno-omit-frame-pointer)
  target_link_options(zentor_settings INTERFACE -fsanitize=address,undefined)
endif()

# Clang's sanitizer runtime lives in the program and is unresolved in a library.
if(NOT (ZENTOR_SANITIZE AND CMAKE_CXX_COMPILER_ID STREQUAL "Clang"))
  target_link_options(zentor_settings INTERFACE -Wl,-z,defs)
endif()
