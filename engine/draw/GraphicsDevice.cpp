/*
 * Draws shapes and lines with OpenGL ES 3 through one device, which the first Get creates.
 * SetSurroundings stores what a view shares, SetLook then picks or builds the program for a
 * material and pass and sets its state, uniforms and textures, and Draw or DrawLines sends the
 * geometry; the calls depend on this order. Programs and variants are kept once built. m_State and
 * m_Program mirror what OpenGL was told last, so that repeated settings cost nothing; code that
 * changes such state directly must update them as well.
 */
#include "engine/draw/GraphicsDevice.h"

#include "engine/base/Format.h"
#include "engine/draw/RenderSettings.h"
#include "engine/draw/Rendering.h"
#include "engine/draw/ShaderGlobals.h"
#include "engine/draw/StoredPrograms.h"
#include "engine/frame/Clock.h"
#include "engine/log/Log.h"

#include <EGL/egl.h>
#include <EGL/eglext.h>
#include <GLES3/gl3.h>

#include <algorithm>
#include <cstddef>
#include <malloc.h>
#include <utility>

namespace {

// The device was closed, or couldn't be created. There is never a second device: objects may still have OpenGL names of the first.
bool s_IsGone = false;

// Uniforms that every program may have and that no material sets.
enum Known {
    // These values index both KnownNames and Program::Known. A new one goes before KnownCount,
    // with its name at the same place in KnownNames.
    ObjectToWorld,
    WorldToView,
    ViewToClip,
    WorldToClip,
    EyePosition,
    NearFar,
    TimeNow,
    LightDirection,
    LightColor,
    AmbientColor,
    FogColor,
    FogRange,
    WorldToSlide,
    DrawnPart,
    ClipArea,
    KnownCount
};
// FindProperties leaves these names out of a program's Properties, so a material that sets one of
// them has no effect on the uniform.
constexpr const char* KnownNames[KnownCount] = {
    "_ObjectToWorld", "_WorldToView",  "_ViewToClip", "_WorldToClip", "_EyePosition",  "_NearFar",   "_Time",    "_LightDirection",
    "_LightColor",    "_AmbientColor", "_FogColor",   "_FogRange",    "_WorldToSlide", "_DrawnPart", "_ClipArea"};

constexpr int BonesBinding = 0;
// A bone takes 48 bytes, so 256 of them make 12288. OpenGL ES 3 guarantees uniform blocks of at
// least 16384 bytes.
constexpr std::size_t MaxBones = 256;

// Names become ids once, at startup, so that draws only compare integers.
const int MainTexId = PropertyId("_MainTex");
const int DepthTextureId = PropertyId("_CameraDepthTexture");
const int StencilId = PropertyId("_Stencil"), StencilCompId = PropertyId("_StencilComp"), StencilOpId = PropertyId("_StencilOp"),
          StencilReadId = PropertyId("_StencilReadMask"), StencilWriteId = PropertyId("_StencilWriteMask");

// Indexed by Compare for depth and by the numbers 0 to 8 for stencils, so the order must not
// change. Both 0 and 8 let everything pass.
constexpr GLenum CompareCodes[] = {GL_ALWAYS, GL_NEVER, GL_LESS, GL_EQUAL, GL_LEQUAL, GL_GREATER, GL_NOTEQUAL, GL_GEQUAL, GL_ALWAYS};
// Indexed by a stencil operation from 0 to 7: 0 keeps the old value, 2 replaces it with the
// reference.
constexpr GLenum StencilCodes[] = {GL_KEEP, GL_ZERO, GL_REPLACE, GL_INCR, GL_DECR, GL_INVERT, GL_INCR_WRAP, GL_DECR_WRAP};

}  // namespace

std::unique_ptr<GraphicsDevice> GraphicsDevice::s_Device;

// One program on the device, in one of its variants.
struct GraphicsDevice::Program {
    GLuint Name = 0;
    // Locations by Known; -1 for uniforms that the program doesn't use. OpenGL ignores values sent
    // to -1, so callers needn't check.
    GLint Known[KnownCount];
    struct Property {
        int Id;
        GLenum Type;
        GLint Location;
        int Count;
        // The texture unit of a picture, counted from 0 within the program; -1 for other types.
        int Unit;
    };
    // Must not be reordered after FindProperties: Variant::Own refers to these by position.
    std::vector<Property> Properties;
    // The value of m_SurroundingsStamp when the surroundings were last sent to this program.
    // Uniforms belong to a program, so each has to catch up by itself.
    std::uint32_t SurroundingsStamp = 0;

    ~Program() {
        if (Name)
            glDeleteProgram(Name);
    }
};

// The OpenGL context: that of the window or, without one, an off-screen context of our own.
struct GraphicsDevice::Platform {
    // Stays EGL_NO_DISPLAY when the window's context is used. The destructor then leaves that
    // context alone, as it belongs to the window.
    EGLDisplay Display = EGL_NO_DISPLAY;
    EGLContext Context = EGL_NO_CONTEXT;

    Platform() {
        if (Rendering::Window* window = Rendering::GetWindow())
            window->MakeCurrent();
        else
            MakeOffScreen();
        // An OpenGL ES 2 context doesn't know this query and leaves the variable as it is, so the
        // 0 makes the check below fail as it should.
        GLint major = 0;
        glGetIntegerv(GL_MAJOR_VERSION, &major);
        if (major < 3)
            throw GraphicsError("There is no OpenGL ES 3 to draw with.");
    }

    void MakeOffScreen() {
        // An extension function has to be looked up at run time. Without it, Display stays
        // EGL_NO_DISPLAY and the check below throws.
        const auto getDisplay = reinterpret_cast<PFNEGLGETPLATFORMDISPLAYEXTPROC>(eglGetProcAddress("eglGetPlatformDisplayEXT"));
        if (getDisplay)
            Display = getDisplay(EGL_PLATFORM_SURFACELESS_MESA, EGL_DEFAULT_DISPLAY, nullptr);
        if (Display == EGL_NO_DISPLAY || !eglInitialize(Display, nullptr, nullptr))
            throw GraphicsError("No graphics device can be opened without a display.");
        // Has to come before eglCreateContext, which creates a context for the API that is bound
        // at that time.
        eglBindAPI(EGL_OPENGL_ES_API);
        const EGLint wanted[] = {EGL_CONTEXT_MAJOR_VERSION, 3, EGL_CONTEXT_MINOR_VERSION, 0, EGL_NONE};
        Context = eglCreateContext(Display, EGL_NO_CONFIG_KHR, EGL_NO_CONTEXT, wanted);
        // The context is made current without any surface, so there is no default framebuffer:
        // drawing has to go into framebuffer objects.
        if (Context == EGL_NO_CONTEXT || !eglMakeCurrent(Display, EGL_NO_SURFACE, EGL_NO_SURFACE, Context))
            throw GraphicsError("The graphics device gives no OpenGL ES 3 context.");
    }

    ~Platform() {
        if (Display == EGL_NO_DISPLAY)
            return;
        // A context that is still current would only be marked for deletion by eglDestroyContext,
        // so it is released first.
        eglMakeCurrent(Display, EGL_NO_SURFACE, EGL_NO_SURFACE, EGL_NO_CONTEXT);
        if (Context != EGL_NO_CONTEXT)
            eglDestroyContext(Display, Context);
        eglTerminate(Display);
    }
};

GraphicsDevice& GraphicsDevice::Get() {
    if (!s_Device) {
        if (s_IsGone)
            throw GraphicsError("There is no graphics device.");
        // Set before the constructor runs: if that throws, the flag stays true and later calls
        // fail at once instead of trying again. It also stops a call of Get from within the
        // constructor from creating a second device.
        s_IsGone = true;
        s_Device.reset(new GraphicsDevice);
        s_IsGone = false;
    }
    return *s_Device;
}

void GraphicsDevice::Close() {
    s_Device.reset();
    s_IsGone = true;
}

// The platform is created in the initializer list, as the OpenGL calls in the body need a current
// context.
GraphicsDevice::GraphicsDevice() : m_Platform(std::make_unique<Platform>()) {
    // A software device allocates and frees megabytes for each draw call. Returning that memory to the system every time
    // would cost more than drawing.
    mallopt(M_TRIM_THRESHOLD, 256 << 20);
    // The heap grows by 16 MiB more than was asked for, so that the allocations that follow seldom
    // need the system.
    mallopt(M_TOP_PAD, 16 << 20);
    mallopt(M_MMAP_THRESHOLD, 64 << 20);
    // The values of vertex attributes that a shape doesn't have.
    glVertexAttrib4f(1, 1, 1, 1, 1);
    glVertexAttrib4f(2, 0, 0, 0, 0);
    glVertexAttrib4f(3, 0, 0, 0, 0);
    glVertexAttrib3f(4, 0, 0, -1);
    glVertexAttrib4f(5, 0, 0, 0, 0);
    glPixelStorei(GL_UNPACK_ALIGNMENT, 4);
    glGenBuffers(1, &m_BonesBuffer);
    // The buffer stays at this binding point for good. Draw only refills it, which keeps the
    // binding, and FindProperties connects each program's block to the same point.
    glBindBufferBase(GL_UNIFORM_BUFFER, BonesBinding, m_BonesBuffer);
    m_Shapes.push_back(nullptr);  // number 0 means none
}

// Defined here, where Program and Platform are complete types, as deleting them requires.
GraphicsDevice::~GraphicsDevice() = default;

// The first picture of a scene needs megabytes of memory that the process never had. Some systems take longer to provide
// them, page by page, than a software device takes to draw. What is allocated and freed here stays with the process.
void GraphicsDevice::TakeMemory() {
    // One write per page is enough to make the system provide it: 32 MiB in steps of 4096 bytes
    // are 8192 writes. The memory is volatile, or the compiler could drop writes that nobody
    // reads.
    constexpr std::size_t Size = 32 << 20, Page = 4096;
    const std::unique_ptr<volatile char[]> memory(new volatile char[Size]);
    for (std::size_t i = 0; i < Size; i += Page)
        memory[i] = 0;
}

// Programs

void GraphicsDevice::SetSurroundings(const Surroundings& surroundings) {
    m_Surroundings = surroundings;
    // Only marks the uniforms of all programs as outdated. ApplySurroundings sends the new values
    // when a program is used next, so programs that aren't used cost nothing.
    ++m_SurroundingsStamp;
}

namespace {

GLuint Compile(GLenum stage, const std::string& text, std::string_view name) {
    const GLuint shader = glCreateShader(stage);
    const char* source = text.c_str();
    glShaderSource(shader, 1, &source, nullptr);
    glCompileShader(shader);
    GLint good = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &good);
    // A shader that failed is returned all the same. Linking then fails too, and Link reports that
    // and returns 0.
    if (!good) {
        char log[2000] = "";
        glGetShaderInfoLog(shader, sizeof log, nullptr, log);
        Log::Error(Format("Shader program \"{0}\" doesn't compile: {1}", name, log));
    }
    return shader;
}

// 0 when it can't be used; the reason has been logged.
GLuint Link(const ShaderProgram& source, const std::string& defines) {
    // The defines come first, so that they also affect the common text. The version line isn't
    // part of this text, as GLSL wants it before everything else and the vertex stage needs a
    // define of its own after it.
    const std::string text = defines + std::string(CommonText()) + std::string(source.Text);
    const GLuint program = glCreateProgram();
    if (StoredPrograms::Take(program, source.Name, defines, text))
        return program;
    const GLuint vertex = Compile(GL_VERTEX_SHADER, "#version 300 es\n#define VERTEX\n" + text, source.Name);
    const GLuint fragment = Compile(GL_FRAGMENT_SHADER, "#version 300 es\n" + text, source.Name);
    // Has to be set before linking to have an effect on whether the binary can be fetched.
    glProgramParameteri(program, GL_PROGRAM_BINARY_RETRIEVABLE_HINT, GL_TRUE);
    glAttachShader(program, vertex);
    glAttachShader(program, fragment);
    glLinkProgram(program);
    // The shaders are attached, so this only marks them: they go away together with the program.
    glDeleteShader(vertex);
    glDeleteShader(fragment);
    GLint good = 0;
    glGetProgramiv(program, GL_LINK_STATUS, &good);
    if (good) {
        StoredPrograms::Keep(program, source.Name, defines, text);
        return program;
    }
    char log[2000] = "";
    glGetProgramInfoLog(program, sizeof log, nullptr, log);
    Log::Error(Format("Shader program \"{0}\" can't be used: {1}\n{2}", source.Name, log, defines));
    glDeleteProgram(program);
    return 0;
}

}  // namespace

GraphicsDevice::Program* GraphicsDevice::ProgramFor(const ShaderSource& source, const ShaderPass& pass, std::uint32_t keywords) {
    // Collects the words for this variant, one line each. The finished text is part of the key, so
    // different passes or keyword sets that lead to the same words share one program.
    std::string defines;
    const auto define = [&defines](std::string_view word) { defines.append("#define ").append(word) += '\n'; };
    for (const std::string_view word : pass.Defines)
        define(word);
    for (std::size_t i = 0; i < source.Keywords.size(); ++i)
        if (keywords & 1u << i)
            define(source.Keywords[i]);
    if (keywords & Skinned)
        define("SKINNED");
    if (keywords & Clipped)
        define("CLIPPED");
    if (keywords & Foggy)
        define("FOGGY");
    if (keywords & Plain)
        define("PLAIN");

    const auto [found, isNew] = m_Programs.try_emplace({pass.Program, defines});
    // A failed program leaves its null entry in the map. Later calls find that entry, so the error
    // is logged once and not in every frame.
    if (isNew)
        if (const GLuint name = Link(*pass.Program, defines)) {
            found->second = std::make_unique<Program>();
            found->second->Name = name;
            FindProperties(*found->second);
        }
    return found->second.get();
}

void GraphicsDevice::FindProperties(Program& program) {
    // glUniform1i below acts on the program in use. m_Program has to follow, or SetLook would
    // believe that the earlier program is still in use.
    glUseProgram(program.Name);
    m_Program = &program;
    for (int i = 0; i < KnownCount; ++i)
        program.Known[i] = glGetUniformLocation(program.Name, KnownNames[i]);
    GLint count = 0;
    glGetProgramiv(program.Name, GL_ACTIVE_UNIFORMS, &count);
    int unit = 0;
    for (int i = 0; i < count; ++i) {
        char buffer[128];
        GLint size = 0;
        GLenum type = 0;
        glGetActiveUniform(program.Name, i, sizeof buffer, nullptr, &size, &type, buffer);
        std::string_view name = buffer;
        // Arrays are reported with an index, such as "_Weights[0]"; the property's id is that of
        // "_Weights". The location is asked for with the full name.
        name = name.substr(0, name.find('['));
        const GLint location = glGetUniformLocation(program.Name, buffer);
        // Members of uniform blocks have no location and are skipped here; the bones get their
        // values through a buffer.
        if (location < 0 || std::ranges::find(KnownNames, name) != std::end(KnownNames))
            continue;
        // A sampler is tied to its unit once, here. Later draws only change the texture bound to
        // that unit. A program with two samplers and a float gets units 0, 1 and -1.
        const bool isPicture = type == GL_SAMPLER_2D;
        if (isPicture)
            glUniform1i(location, unit);
        program.Properties.push_back({PropertyId(name), type, location, size, isPicture ? unit++ : -1});
    }
    if (const GLuint bones = glGetUniformBlockIndex(program.Name, "Bones"); bones != GL_INVALID_INDEX)
        glUniformBlockBinding(program.Name, bones, BonesBinding);
}

const GraphicsDevice::Variant& GraphicsDevice::VariantFor(const Shader& shader, const ShaderPass& pass, std::uint32_t keywords) {
    // The key holds the address of the pass, so a pass must stay in its place in memory as long as
    // the device lives.
    const auto [found, isNew] = m_Variants.try_emplace({&pass, keywords});
    Variant& variant = found->second;
    if (isNew) {
        // Own gets one entry for each of the program's properties, in the same order, and null
        // where the shader doesn't declare the property. Looking them up once spares a search in
        // every draw.
        variant.Uses = ProgramFor(*shader.m_Source, pass, keywords);
        if (variant.Uses)
            for (const Program::Property& property : variant.Uses->Properties)
                variant.Own.push_back(shader.FindProperty(property.Id));
    }
    return variant;
}

// Makes a look ready for Draw. False means that there is nothing to draw with: no shader, no such
// pass or a program that couldn't be linked. The caller must then not draw, as the program of an
// earlier look may still be in use.
bool GraphicsDevice::SetLook(const Look& look) {
    // A shader given as Instead replaces only the shader: property values and keywords still come
    // from the material.
    const Shader* shader = look.Instead ? look.Instead : look.DrawnWith->GetShader();
    if (!shader || !shader->m_Source || look.Pass >= shader->PassCount())
        return false;
    const ShaderSource& source = *shader->m_Source;
    const ShaderPass& pass = source.Passes[look.Pass];

    // Bit i stands for the shader's keyword i. The device's own flags share these 32 bits, so a
    // shader's keywords must not reach them. Fog with an opacity of 0 leaves the fog code out of
    // the program.
    std::uint32_t keywords = (look.IsSkinned ? Skinned : 0) | (look.Clip ? Clipped : 0) | (m_Surroundings.Fog.a > 0 ? Foggy : 0) |
                             (pass.Program == &FlatProgram && IsPlain(look) ? Plain : 0);
    for (std::size_t i = 0; i < source.Keywords.size(); ++i)
        if (look.DrawnWith->IsKeywordEnabled(source.Keywords[i]) || Shader::IsKeywordEnabled(source.Keywords[i]))
            keywords |= 1u << i;
    const Variant& variant = VariantFor(*shader, pass, keywords);
    Program* const program = variant.Uses;
    if (!program)
        return false;
    // Must come before the calls below, as glUniform sets values of the program in use.
    if (m_Program != program) {
        glUseProgram(program->Name);
        m_Program = program;
    }
    ApplyState(pass, look);
    ApplySurroundings(*program);
    ApplyProperties(variant, look);
    // Sent as edges, not as a size: an area at (10, 20) that is 30 wide and 40 high becomes 10,
    // 20, 40, 60.
    if (look.Clip)
        glUniform4f(program->Known[ClipArea], look.Clip->x, look.Clip->y, look.Clip->Right(), look.Clip->Top());
    return true;
}

namespace {

// The value of a property in this look: from the overrides, else from the material, else the global one; null when none is set.
const PropertyBlock::Value* FindValue(const GraphicsDevice::Look& look, int property) {
    // The first block that has the property wins, even if its value has the wrong type; callers
    // then use the default rather than look further. The as_const gives all three pointers one
    // type, which the list needs.
    for (const PropertyBlock* values : {look.Overrides, &look.DrawnWith->Properties(), &std::as_const(ShaderGlobals::Get().Values)})
        if (const PropertyBlock::Value* value = values ? values->Find(property) : nullptr)
            return value;
    return nullptr;
}

// Only global values can be arrays.
void SetArray(GLint location, int count, int property) {
    // Starts as zeros, so that a global array shorter than the uniform doesn't leave old numbers
    // behind: with 4 values for 10 places, the last 6 become 0. At most 64 numbers are sent.
    float numbers[64] = {};
    count = std::min(count, 64);
    const auto& arrays = ShaderGlobals::Get().Arrays;
    if (const auto found = arrays.find(property); found != arrays.end())
        std::copy_n(found->second.begin(), std::min<std::size_t>(count, found->second.size()), numbers);
    glUniform1fv(location, count, numbers);
}

}  // namespace

// Whether the look has no texture but plain white. Reading that for each pixel would cost a software device a third of its time.
bool GraphicsDevice::IsPlain(const Look& look) {
    if (look.MainTexture)
        return look.MainTexture == Texture2D::White();
    // Without a texture in the look itself, _MainTex decides. No value, a value of another type
    // and an empty reference all count as white.
    const PropertyBlock::Value* value = FindValue(look, MainTexId);
    const auto* texture = value ? std::get_if<Use<Texture>>(value) : nullptr;
    return !texture || !*texture || texture->Get() == Texture2D::White();
}

void GraphicsDevice::ApplySurroundings(Program& program) {
    if (program.SurroundingsStamp == m_SurroundingsStamp)
        return;
    // The clock is read below only when the stamp differs, so _Time moves on with SetSurroundings
    // and not with each draw.
    program.SurroundingsStamp = m_SurroundingsStamp;
    const Surroundings& s = m_Surroundings;
    // Applies the view first and the projection second. The order of the factors matters.
    const Matrix worldToClip = s.ViewToClip * s.WorldToView;
    glUniformMatrix4fv(program.Known[WorldToView], 1, GL_FALSE, s.WorldToView.m);
    glUniformMatrix4fv(program.Known[ViewToClip], 1, GL_FALSE, s.ViewToClip.m);
    glUniformMatrix4fv(program.Known[WorldToClip], 1, GL_FALSE, worldToClip.m);
    glUniformMatrix4fv(program.Known[WorldToSlide], 1, GL_FALSE, s.WorldToSlide.m);
    glUniform3f(program.Known[EyePosition], s.Eye.x, s.Eye.y, s.Eye.z);
    glUniform2f(program.Known[NearFar], s.Near, s.Far);
    glUniform1f(program.Known[TimeNow], Clock::Time());
    glUniform3f(program.Known[LightDirection], s.LightDirection.x, s.LightDirection.y, s.LightDirection.z);
    glUniform3f(program.Known[LightColor], s.LightColor.r, s.LightColor.g, s.LightColor.b);
    glUniform3f(program.Known[AmbientColor], s.Ambient.r, s.Ambient.g, s.Ambient.b);
    glUniform4f(program.Known[FogColor], s.Fog.r, s.Fog.g, s.Fog.b, s.Fog.a);
    glUniform4f(program.Known[FogRange], s.FogRange.x, s.FogRange.y, s.FogRange.z, s.FogRange.w);
    glUniform4f(program.Known[DrawnPart], s.DrawnPart.x, s.DrawnPart.y, s.DrawnPart.width, s.DrawnPart.height);
}

void GraphicsDevice::ApplyProperties(const Variant& variant, const Look& look) {
    const std::vector<Program::Property>& properties = variant.Uses->Properties;
    for (std::size_t i = 0; i < properties.size(); ++i) {
        const Program::Property& property = properties[i];
        const ShaderProperty* const known = variant.Own[i];
        const PropertyBlock::Value* const value = FindValue(look, property.Id);
        // Uniforms of other types, such as vec3 or int, get no value here.
        switch (property.Type) {
        // The first match wins: the camera's depth, then the look's own main texture, then its
        // replacement for all other textures, then the property's value. While there is no depth
        // picture, white is bound in its place.
        case GL_SAMPLER_2D:
            if (property.Id == DepthTextureId)
                BindTexture(property.Unit, m_HasDepth ? m_DepthPicture : NameOf(*Texture2D::White()));
            else if (property.Id == MainTexId && look.MainTexture)
                BindTexture(property.Unit, NameOf(*look.MainTexture));
            else if (look.OtherTextures)
                BindTexture(property.Unit, NameOf(*look.OtherTextures));
            else
                BindTexture(property.Unit, NameOf(*TextureIn(value, known)));
            break;
        case GL_FLOAT: {
            // Arrays have neither overrides nor material values, so the value found above isn't
            // used for them.
            if (property.Count > 1) {
                SetArray(property.Location, property.Count, property.Id);
                break;
            }
            const float* number = value ? std::get_if<float>(value) : nullptr;
            // A number comes from the value, else from the default that the shader declares, else
            // it is 0. It is sent even if unset, or the uniform would keep the number of the look
            // drawn before.
            glUniform1f(property.Location, number ? *number : known ? known->Default.x : 0);
            break;
        }
        case GL_FLOAT_VEC4: {
            const Vector4* vector = value ? std::get_if<Vector4>(value) : nullptr;
            const Vector4 v = vector ? *vector : known ? known->Default : Vector4{};
            glUniform4f(property.Location, v.x, v.y, v.z, v.w);
            break;
        }
        case GL_FLOAT_MAT4: {
            const Matrix* matrix = value ? std::get_if<Matrix>(value) : nullptr;
            glUniformMatrix4fv(property.Location, 1, GL_FALSE, (matrix ? *matrix : Matrix{}).m);
            break;
        }
        }
    }
}

Texture* GraphicsDevice::TextureIn(const PropertyBlock::Value* value, const ShaderProperty* known) {
    if (const auto* use = value ? std::get_if<Use<Texture>>(value) : nullptr)
        if (Texture* texture = use->Get())
            return texture;
    // Reached when the value is missing, isn't a texture or refers to none. A property that the
    // shader doesn't declare gets white, so a sampler always has something to read.
    switch (known ? known->What : ShaderProperty::White) {
    case ShaderProperty::Black: return Texture2D::Black();
    case ShaderProperty::FlatNormal: return FlatNormal();
    default: return Texture2D::White();
    }
}

namespace {

// Remembers the wanted state. Returns whether it differs from the one that OpenGL was set to last.
bool Changes(int& told, int wanted) { return std::exchange(told, wanted) != wanted; }

DrawLook::StencilUse StencilOf(const ShaderPass& pass, const GraphicsDevice::Look& look) {
    if (look.Stencil)
        return *look.Stencil;
    // Such a pass writes its mark as the reference value wherever it draws, as operation 2 is
    // GL_REPLACE.
    if (pass.MarksStencil)
        return {.Reference = pass.MarksStencil, .Operation = 2};
    const PropertyBlock& own = look.DrawnWith->Properties();
    if (own.IsEmpty())
        return {};
    // Properties are floats, so the range is checked before the conversion, which would be
    // undefined outside of it. With a count of 256, both 300 and -1 become 0; so does NaN, which
    // fails every comparison.
    const auto code = [&](int property, float otherwise, int count) {
        const PropertyBlock::Value* value = own.Find(property);
        const float* found = value ? std::get_if<float>(value) : nullptr;
        const float number = found ? *found : otherwise;
        return static_cast<std::uint8_t>(number >= 0 && number < static_cast<float>(count) ? number : 0);
    };
    // What the material leaves out gets a default that changes nothing: always pass, keep the old
    // value, all bits of both masks.
    return {.Reference = code(StencilId, 0, 256),
            .Compare = code(StencilCompId, 8, 9),
            .Operation = code(StencilOpId, 0, 8),
            .ReadMask = code(StencilReadId, 255, 256),
            .WriteMask = code(StencilWriteId, 255, 256)};
}

}  // namespace

// Each setting is sent only if it differs from m_State. FlipsFaces and InvertCulling cancel each
// other out when both are set.
void GraphicsDevice::ApplyState(const ShaderPass& pass, const Look& look) {
    PrepareBuffers(GL_COLOR_BUFFER_BIT, true);
    ApplyBlend(pass.Blend);
    // Something that covers the picture is drawn whichever way it faces, and below without reading
    // or writing depth.
    const bool showsBack = pass.ShowsBack || look.CoversPicture;
    if (Changes(m_State.Cull, !showsBack))
        showsBack ? glDisable(GL_CULL_FACE) : glEnable(GL_CULL_FACE);
    // Fronts are clockwise in our left-handed space.
    if (Changes(m_State.Front, look.FlipsFaces != RenderSettings::InvertCulling))
        glFrontFace(m_State.Front ? GL_CCW : GL_CW);
    if (look.CoversPicture)
        ApplyDepth(Compare::Always, false);
    else
        ApplyDepth(pass.DepthTest, pass.WritesDepth);
    const DrawLook::StencilUse stencil = StencilOf(pass, look);
    ApplyStencil(stencil);
    // The mask stays until a later look changes it, and it limits glClear as well, so code that
    // clears must take it into account.
    if (Changes(m_State.ColorWrite, stencil.DrawsColor)) {
        const GLboolean on = stencil.DrawsColor;
        glColorMask(on, on, on, on);
    }
}

void GraphicsDevice::ApplyBlend(Blend blend) {
    if (!Changes(m_State.Blend, static_cast<int>(blend)))
        return;
    // Switching blending off leaves the old factors in place, but they are set anew with the next
    // mode, as that differs from Off.
    blend == Blend::Off ? glDisable(GL_BLEND) : glEnable(GL_BLEND);
    // Alpha and Premultiplied also add up the target's opacity, so that what is drawn into a texture can be shown over
    // something else later. Add and Multiply don't change that opacity.
    switch (blend) {
    case Blend::Off: break;
    // Opacity uses the factor one for the source: 0.5 drawn over 0.5 gives 0.5 + 0.5 * (1 - 0.5) =
    // 0.75.
    case Blend::Alpha: glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA); break;
    // The source's color already contains its opacity, so it must not be multiplied by it again.
    case Blend::Premultiplied: glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA); break;
    case Blend::Add: glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE, GL_ZERO, GL_ONE); break;
    case Blend::Multiply: glBlendFuncSeparate(GL_DST_COLOR, GL_ZERO, GL_ZERO, GL_ONE); break;
    }
}

void GraphicsDevice::ApplyDepth(Compare test, bool writes) {
    // While nothing has written depth, everything passes the test. Without the test, a software device draws panels several
    // times as fast.
    if (test == Compare::LessEqual && !writes && !(m_Place.Target->m_FilledBuffers & GL_DEPTH_BUFFER_BIT))
        test = Compare::Always;
    // OpenGL writes no depth while the test is disabled. So something that always passes but
    // writes still needs the test enabled, with GL_ALWAYS.
    const bool isTested = test != Compare::Always || writes;
    if (isTested)
        PrepareBuffers(GL_DEPTH_BUFFER_BIT, writes);
    // -2 stands for a disabled test, as Always with writing has to be told apart from Always
    // without.
    if (Changes(m_State.DepthTest, isTested ? static_cast<int>(test) : -2)) {
        isTested ? glEnable(GL_DEPTH_TEST) : glDisable(GL_DEPTH_TEST);
        glDepthFunc(CompareCodes[static_cast<int>(test)]);
    }
    if (Changes(m_State.DepthWrite, writes))
        glDepthMask(writes);
}

void GraphicsDevice::ApplyStencil(const DrawLook::StencilUse& stencil) {
    // Compare 0 and 8 both mean always, and operation 0 keeps the value. With both of these the
    // stencil has no effect and needs no buffer.
    const bool writes = stencil.Operation % 8 != 0, isUsed = stencil.Compare % 8 != 0 || writes;
    if (isUsed)
        PrepareBuffers(GL_STENCIL_BUFFER_BIT, writes);
    // Packs all five bytes into one number, to compare them at once: reference 1, compare 8 and
    // operation 2 give 0x020801 in the lower 24 bits. The masks are widened first, as they would
    // not fit into an int. DrawsColor isn't included; ApplyState keeps track of it.
    const std::int64_t packed = stencil.Reference | stencil.Compare << 8 | stencil.Operation << 16 | std::int64_t(stencil.ReadMask) << 24 |
                                std::int64_t(stencil.WriteMask) << 32;
    if (std::exchange(m_State.Stencil, packed) == packed)
        return;
    if (!isUsed) {
        glDisable(GL_STENCIL_TEST);
        return;
    }
    glEnable(GL_STENCIL_TEST);
    glStencilFunc(CompareCodes[stencil.Compare % 9], stencil.Reference, stencil.ReadMask);
    // The value changes only where both the stencil test and the depth test pass.
    glStencilOp(GL_KEEP, GL_KEEP, StencilCodes[stencil.Operation % 8]);
    glStencilMask(stencil.WriteMask);
}

// Drawing

void GraphicsDevice::Draw(const Shape& shape, std::uint32_t startByte, std::uint32_t indexCount, const Matrix& objectToWorld,
                          std::span<const Matrix> bones) {
    if (!indexCount)
        return;
    // Has to precede DrawElements, whose startByte is an offset into the index buffer that is
    // bound.
    Bind(shape);
    glUniformMatrix4fv(m_Program->Known[ObjectToWorld], 1, GL_FALSE, objectToWorld.m);
    if (!bones.empty()) {
        // Three rows of four numbers for each bone; the last row of such a matrix is always 0, 0,
        // 0, 1 and is left out. Bone 2, row 1, column 3 lands at 2 * 12 + 1 * 4 + 3 = 31. Bones
        // beyond MaxBones are dropped.
        float rows[MaxBones * 12];
        const std::size_t count = std::min(bones.size(), MaxBones);
        for (std::size_t bone = 0; bone < count; ++bone)
            for (int row = 0; row < 3; ++row)
                for (int column = 0; column < 4; ++column)
                    rows[bone * 12 + row * 4 + column] = bones[bone](row, column);
        glBindBuffer(GL_UNIFORM_BUFFER, m_BonesBuffer);
        // Allocates the whole uniform block, or programs would read beyond the buffer's end.
        glBufferData(GL_UNIFORM_BUFFER, sizeof rows, nullptr, GL_STREAM_DRAW);
        // Only the bones in use are copied, 48 bytes each; the rest of the block stays undefined.
        glBufferSubData(GL_UNIFORM_BUFFER, 0, static_cast<GLsizeiptr>(count * 48), rows);
    }
    DrawElements(shape, startByte, indexCount);
    m_Place.Target->m_NeedsResolve = true;
    // Counts one call even if DrawElements splits it into strips.
    ++DrawCalls;
    Triangles += static_cast<int>(indexCount / 3);
}

void GraphicsDevice::DrawElements(const Shape& shape, std::uint32_t startByte, std::uint32_t indexCount) const {
    const auto draw = [&] {
        glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(indexCount), shape.ShortIndices ? GL_UNSIGNED_SHORT : GL_UNSIGNED_INT,
                       reinterpret_cast<const void*>(std::size_t(startByte)));
    };
    // The cover belongs to one target. Drawing into another one must not leave anything out.
    if (m_Place.Target != m_CoveredTarget)
        return draw();
    // Around what is covered: below, above, to the left, to the right.
    const auto& [x, y, width, height] = m_Place.Clip;
    // The clip is stored as a corner and a size, the cover as four edges. Both are brought to
    // edges here, in pixels of the target.
    const int right = x + width, top = y + height;
    const auto& [coverLeft, coverBottom, coverRight, coverTop] = m_Covered;
    const int middleBottom = std::max(y, coverBottom), middleTop = std::min(top, coverTop);
    // The strips don't overlap, or blended pixels would be drawn twice. For a clip from (0, 0) to
    // (100, 100) and a cover from (20, 30) to (60, 70), they are (0, 0, 100, 30), (0, 70, 100,
    // 100), (0, 30, 20, 70) and (60, 30, 100, 70).
    const int strips[][4] = {
        {x, y, right, std::min(top, coverBottom)},
        {x, std::max(y, coverTop), right, top},
        {x, middleBottom, std::min(right, coverLeft), middleTop},
        {std::max(x, coverRight), middleBottom, right, middleTop}};
    for (const auto& [fromX, fromY, toX, toY] : strips)
        if (fromX < toX && fromY < toY) {
            // Strips without any area are skipped, so a shape whose clip lies entirely within the
            // cover isn't drawn at all.
            glScissor(fromX, fromY, toX - fromX, toY - fromY);
            draw();
        }
    // Puts the scissor back to the whole clip, which later draws into this place rely on.
    glScissor(x, y, width, height);
}

// Needs a successful SetLook first, like Draw. Lines don't go through DrawElements, so they aren't
// cut around the cover, and they don't count as triangles.
void GraphicsDevice::DrawLines(std::span<const Vertex> ends) {
    Stream(ends, {});
    glUniformMatrix4fv(m_Program->Known[ObjectToWorld], 1, GL_FALSE, Matrix{}.m);
    glDrawArrays(GL_LINES, 0, static_cast<GLsizei>(ends.size()));
    m_Place.Target->m_NeedsResolve = true;
    ++DrawCalls;
}
