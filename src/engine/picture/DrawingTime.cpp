/*
 * Times frames with a ring of timer queries. Begin and End enclose a frame and count it in _asked;
 * TakeAnswers follows with _answered, so the two numbers tell which queries still wait.
 */
#include "engine/picture/DrawingTime.h"

#include <GLES3/gl3.h>
// After GLES3, whose types it uses.
#include <GLES2/gl2ext.h>
#include <SDL2/SDL.h>

namespace engine {

DrawingTime::DrawingTime() : _isSupported(SDL_GL_ExtensionSupported("GL_EXT_disjoint_timer_query") == SDL_TRUE) {
  if (_isSupported) glGenQueries(static_cast<GLsizei>(_queries.size()), _queries.data());
}

// A frame isn't measured while all queries wait.
bool DrawingTime::Begin() {
  TakeAnswers();
  // With 6 asked and 2 answered, frame 6 would take query 2 again, whose answer is still due.
  if (!_isSupported || _asked - _answered == _queries.size()) return false;
  glBeginQuery(GL_TIME_ELAPSED_EXT, Query(_asked));
  return true;
}

void DrawingTime::End() {
  glEndQuery(GL_TIME_ELAPSED_EXT);
  ++_asked;
}

void DrawingTime::TakeAnswers() {
  for (; _answered < _asked; ++_answered) {
    GLuint isKnown = 0, nanoseconds = 0;
    glGetQueryObjectuiv(Query(_answered), GL_QUERY_RESULT_AVAILABLE, &isKnown);
    // Answers are taken in the order of the frames. Stopping here avoids a read that would make
    // the processor wait for the graphics card.
    if (isKnown == 0) return;
    glGetQueryObjectuiv(Query(_answered), GL_QUERY_RESULT, &nanoseconds);
    _milliseconds = nanoseconds / 1e6;
  }
}

}  // namespace engine
