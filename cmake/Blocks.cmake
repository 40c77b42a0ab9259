# How a first build compiles: 24 source files as one, and the headers that most of them need just once. Whoever then changes
# a file leaves its block: CMake runs again, and tools/make-blocks takes the block's files apart.

function(compile_in_blocks target)
  get_target_property(sources ${target} SOURCES)
  set(list ${CMAKE_BINARY_DIR}/blocks-of-${target}.cmake)
  execute_process(COMMAND ${CMAKE_SOURCE_DIR}/tools/make-blocks ${CMAKE_UNITY_BUILD_BATCH_SIZE} ${list} ${sources}
                  COMMAND_ERROR_IS_FATAL ANY)
  include(${list})
  set_target_properties(${target} PROPERTIES UNITY_BUILD_MODE GROUP)
endfunction()

# The system's headers that it includes define what those of others define, too.
set_source_files_properties(engine/net/ReceivedBytes.cpp PROPERTIES SKIP_UNITY_BUILD_INCLUSION ON)

compile_in_blocks(engine)
compile_in_blocks(game)

if(PRECOMPILED_HEADER)
  target_precompile_headers(engine PRIVATE
      <algorithm> <any> <array> <atomic> <charconv> <chrono> <cmath> <coroutine> <deque> <filesystem> <functional> <map>
      <memory> <mutex> <numeric> <optional> <set> <span> <sstream> <stdexcept> <string> <thread> <typeindex>
      <unordered_map> <unordered_set> <variant> <vector>
      engine/animation/Tween.h engine/assets/Resources.h engine/audio/AudioSource.h engine/core/DateTime.h
      engine/core/Files.h engine/core/Format.h engine/core/Guarded.h engine/core/Log.h engine/core/Random.h
      engine/core/Time.h engine/physics/Body.h engine/render/Camera.h engine/render/MeshRenderer.h engine/scene/Scene.h
      engine/ui/Controls.h engine/ui/Image.h engine/ui/Label.h engine/ui/Layout.h)
  target_precompile_headers(game REUSE_FROM engine)
endif()
