/*
 * Owns one vertex array with its vertex and index buffers. The first Bind makes them and remembers
 * the Graphics, which Fill and Replace use to count uploaded bytes, so Bind has to come before
 * both.
 */
#include "engine/picture/VertexArray.h"

#include <GLES3/gl3.h>

#include "engine/picture/Graphics.h"

namespace engine {

VertexArray::~VertexArray() {
  Graphics* graphics = _graphics.Get();
  // Nothing was made without a Bind, and without its Graphics there is nothing left to delete
  // from.
  if (graphics == nullptr || _array == 0) return;
  graphics->ForgetArray(_array);
  const GLuint buffers[] = {_vertexBuffer, _indexBuffer};
  glDeleteVertexArrays(1, &_array);
  glDeleteBuffers(2, buffers);
}

bool VertexArray::Bind(Graphics& graphics) {
  const bool isNew = _array == 0;
  if (isNew) {
    _graphics = &graphics;
    GLuint buffers[2];
    glGenVertexArrays(1, &_array);
    glGenBuffers(2, buffers);
    _vertexBuffer = buffers[0];
    _indexBuffer = buffers[1];
  }
  graphics.BindArray(_array);
  if (isNew) {
    glBindBuffer(GL_ARRAY_BUFFER, _vertexBuffer);
    // The vertex array remembers this binding, so it must follow BindArray. Fill relies on it and
    // binds only the vertex buffer, which the array doesn't remember as a current binding.
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, _indexBuffer);
  }
  return isNew;
}

void VertexArray::Fill(const void* vertices, size_t vertexBytes, const void* indices, size_t indexBytes, bool changes) {
  const GLenum use = changes ? GL_DYNAMIC_DRAW : GL_STATIC_DRAW;
  glBindBuffer(GL_ARRAY_BUFFER, _vertexBuffer);
  glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(vertexBytes), vertices, use);
  glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(indexBytes), indices, use);
  _graphics->Counters().uploadedBytes += vertexBytes + indexBytes;
}

void VertexArray::Replace(const void* vertices, size_t offset, size_t bytes) {
  glBindBuffer(GL_ARRAY_BUFFER, _vertexBuffer);
  glBufferSubData(GL_ARRAY_BUFFER, static_cast<GLintptr>(offset), static_cast<GLsizeiptr>(bytes), vertices);
  _graphics->Counters().uploadedBytes += bytes;
}

}  // namespace engine
