# pictures(<target> <from> <to>)
#
# Draws the SVG and PNG files below a folder onto pages that they share, when the target is built; BuiltPictures reads
# them. A side file of the same name with .json behind it (Panel.svg.json) may give a "border": [left, bottom, right, top]
# that keeps its size when the picture is stretched. Names that end in .tile.svg or .tile.png stay textures of their own,
# which repeat.
function(pictures target from to)
  find_program(RSVG_CONVERT rsvg-convert REQUIRED)
  file(GLOB_RECURSE files CONFIGURE_DEPENDS RELATIVE ${from} ${from}/*.svg ${from}/*.png)
  file(GLOB_RECURSE sides CONFIGURE_DEPENDS ${from}/*.svg.json ${from}/*.png.json)
  set(drawn ${CMAKE_CURRENT_BINARY_DIR}/${target})
  set(lines "")
  set(inputs "")
  set(tiles "")
  foreach(file IN LISTS files)
    string(REGEX REPLACE "\\.(svg|png)$" "" id ${file})
    set(png ${from}/${file})
    if(file MATCHES "\\.svg$")
      set(png ${drawn}/${id}.png)
      if(id MATCHES "\\.tile$")
        set(png ${to}/${id}.png)
      endif()
      get_filename_component(folder ${png} DIRECTORY)
      add_custom_command(OUTPUT ${png} DEPENDS ${from}/${file} VERBATIM
        COMMAND ${CMAKE_COMMAND} -E make_directory ${folder}
        COMMAND ${RSVG_CONVERT} ${from}/${file} -o ${png})
    endif()
    if(id MATCHES "\\.tile$")
      list(APPEND tiles ${png})
      continue()
    endif()
    set(side "")
    if(${from}/${file}.json IN_LIST sides)
      set(side ${from}/${file}.json)
    endif()
    list(APPEND inputs ${png})
    string(APPEND lines "${id}\t${png}\t${side}\n")
  endforeach()
  file(GENERATE OUTPUT ${drawn}.list CONTENT "${lines}")
  add_custom_command(OUTPUT ${drawn}.stamp DEPENDS picture_packer ${drawn}.list ${inputs} ${sides} VERBATIM
    COMMAND ${CMAKE_COMMAND} -E make_directory ${to}
    COMMAND picture_packer ${drawn}.list ${to}
    COMMAND ${CMAKE_COMMAND} -E touch ${drawn}.stamp)
  add_custom_target(${target} ALL DEPENDS ${drawn}.stamp ${tiles})
endfunction()
