# Compiler settings: language, warnings, exact floating point, sanitizers, build tools.

set(CMAKE_CXX_STANDARD 20)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)

# The build type Dev: quick to compile, fast enough to play thousands of battles, and with line numbers.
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

# Layers are object libraries, except with sanitizers. These make programs ten times as large, which would
# fill the disk, so the layers are shared libraries then.
set(LAYER_KIND OBJECT)
if(BRANNICK_SANITIZE)
  set(LAYER_KIND SHARED)
  add_compile_options(-fPIC)
  add_link_options(-Wl,--no-as-needed)
endif()

# Checkouts in different folders share the compiler's cache, so neither commands nor object files may contain
# the project's path.
add_compile_options(-ffile-prefix-map=${CMAKE_SOURCE_DIR}=.)
find_program(CCACHE ccache)
# With these settings, ccache compares precompiled headers by the digests in their .sum files. ccache also
# remembers which files each source includes, so it needn't run the preprocessor.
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

# Only our own code is checked for warnings. Libraries and generated code are included as system headers.
# Missing initializers cause no warning: we pass structs as named arguments, and fields that a call leaves out
# keep their defaults.
set(OWN_WARNINGS -Wall -Wextra -Wno-missing-field-initializers)
# With the compilers that .ci/run uses, warnings are errors. Other compilers may have other warnings, which
# must not stop a player's build.
set(GCC 0)
if(CMAKE_CXX_COMPILER_ID STREQUAL "GNU")
  string(REGEX MATCH "^[0-9]+" GCC ${CMAKE_CXX_COMPILER_VERSION})
endif()
if(GCC EQUAL 12 OR GCC EQUAL 14)
  list(APPEND OWN_WARNINGS -Werror)
endif()
# Turns off GCC's false warnings about the standard library's strings and vectors. GCC 12 and older versions
# give them only with full optimisation or sanitizers.
if(BRANNICK_SANITIZE OR NOT CMAKE_BUILD_TYPE STREQUAL "Dev" OR GCC GREATER 12)
  list(APPEND OWN_WARNINGS -Wno-array-bounds -Wno-maybe-uninitialized -Wno-restrict
       -Wno-stringop-overflow -Wno-stringop-overread)
endif()
