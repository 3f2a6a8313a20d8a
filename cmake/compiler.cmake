# How everything is compiled: language, warnings, exact floating point, sanitizers, build tools.

set(CMAKE_CXX_STANDARD 20)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)

# Dev: quick to compile, quick enough to play thousands of battles, with line numbers.
set(CMAKE_CXX_FLAGS_DEV "-O1 -g1")
set(CMAKE_CXX_FLAGS_RELEASE "-O2 -g1 -DSHIPPED_BUILD")

# Battles must come out the same on every machine: no fused or reordered arithmetic.
add_compile_options(-ffp-contract=off)

# With sanitizers -Og compiles quickest, and the programs are half as large as without optimisation.
if(BRANNICK_SANITIZE)
  set(CMAKE_CXX_FLAGS_DEV "-Og -g1")
  add_compile_options(-fsanitize=${BRANNICK_SANITIZE} -fno-omit-frame-pointer
                      -fno-sanitize-recover=all)
  add_link_options(-fsanitize=${BRANNICK_SANITIZE})
endif()

# Checks make programs ten times as large. There they share their layers, which else fill the disk.
set(LAYER_KIND OBJECT)
if(BRANNICK_SANITIZE)
  set(LAYER_KIND SHARED)
  add_compile_options(-fPIC)
  add_link_options(-Wl,--no-as-needed)
endif()

# Checkouts in different folders share the compiler's cache: no path in a command or in an object
# tells where the project lies. A precompiled header counts by what it was made from (its .sum). What
# a file includes is known from its last compilation, so the preprocessor needn't run for it.
add_compile_options(-ffile-prefix-map=${CMAKE_SOURCE_DIR}=.)
find_program(CCACHE ccache)
if(CCACHE)
  set(CMAKE_CXX_COMPILER_LAUNCHER ${CMAKE_COMMAND} -E env
      CCACHE_SLOPPINESS=locale,pch_defines,time_macros
      CCACHE_BASEDIR=${CMAKE_SOURCE_DIR} CCACHE_PCH_EXTSUM=true CCACHE_DEPEND=true ${CCACHE})
  add_compile_options(-fpch-preprocess)
endif()
find_program(MOLD mold)
if(MOLD)
  add_link_options(-fuse-ld=mold)
endif()

# Warnings hold for our own code; libraries and generated code come in as system headers.
# Records serve as named arguments: what a call leaves out has its default.
set(OWN_WARNINGS -Wall -Wextra -Wno-missing-field-initializers)
# They are errors for the compilers that .ci/run has. Nobody who only wants to play is stopped by
# what another one has to say.
set(GCC 0)
if(CMAKE_CXX_COMPILER_ID STREQUAL "GNU")
  string(REGEX MATCH "^[0-9]+" GCC ${CMAKE_CXX_COMPILER_VERSION})
endif()
if(GCC EQUAL 12 OR GCC EQUAL 14)
  list(APPEND OWN_WARNINGS -Werror)
endif()
# GCC suspects the standard library's own strings and vectors, before version 13 only once it
# optimises them fully or adds sanitizers.
if(BRANNICK_SANITIZE OR NOT CMAKE_BUILD_TYPE STREQUAL "Dev" OR GCC GREATER 12)
  list(APPEND OWN_WARNINGS -Wno-array-bounds -Wno-maybe-uninitialized -Wno-restrict
       -Wno-stringop-overflow -Wno-stringop-overread)
endif()
