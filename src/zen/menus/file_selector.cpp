/*
 * Lets the user choose a file from a list of folders and a list of files, or type it; the answer
 * is the text of the field "filetext". Clicks on folders and typed paths both go through enter(),
 * which reads the folder and starts the answer with its name. Actors are looked up by name at each
 * use, so a layout may lack some. m_isNew tells show() to prepare a fresh answer, and m_applied
 * tells get() whether the user accepted it.
 */
#include <zen/file_selector.h>

#include "menus/dialog_callback.h"
#include "menus/dialog_layout.h"
#include "menus/file_names.h"
#include "stage/bracket.h"

#include <zen/report.h>
#include <zen/string_list.h>
#include <zen/text_field.h>
#include <zen/watch.h>

#include <algorithm>
#include <filesystem>
#include <limits>
#include <memory>
#include <vector>

#include <dirent.h>

namespace {

using Names = std::vector<std::string>;

ZenStringList* listIn(const ZenStage* dialog, const char* name)
{
    return ZenFindActor<ZenStringList>(dialog, name);
}

void setText(const ZenStage* dialog, const char* field, const std::string& text)
{
    if (auto* const found = ZenFindActor<ZenTextField>(dialog, field))
        found->setText(text.c_str());
}

void fill(ZenStringList* list, Names& names)
{
    if (!list)
        return;
    std::sort(names.begin(), names.end());
    // setLabels() takes the count as unsigned short, so of 70000 names the first 65535 in sorted
    // order are shown.
    names.resize(std::min<std::size_t>(names.size(), std::numeric_limits<unsigned short>::max()));
    // The labels point into the strings of `names`, which must not change until setLabels() has
    // returned.
    std::vector<const char*> labels;
    for (const std::string& name : names)
        labels.push_back(name.c_str());
    list->setLabels(static_cast<unsigned short>(labels.size()), labels.data(), nullptr);
    list->setFirstItem(0);
    list->adjustScrollbar();
}

} // namespace

ZenFileSelector::ZenFileSelector(ZenDirector* director, const char* directory, const char* filter) :
    ZenDialog(director, {0, 0, 300, 350}, "File Chooser")
{
    using _CbSelectDir = ZenDialogCallback<ZenFileSelector, &ZenFileSelector::selectDirectory>;
    using _CbSelectFile = ZenDialogCallback<ZenFileSelector, &ZenFileSelector::selectFile>;
    using _CbOk = ZenDialogCallback<ZenFileSelector, &ZenFileSelector::apply>;
    using _CbChangeDir = ZenDialogCallback<ZenFileSelector, &ZenFileSelector::changeDirectory>;
    using _CbReset = ZenDialogCallback<ZenFileSelector, &ZenFileSelector::reset>;

    // The lists do not exist before the layout is read, so neither call resets; reset() below
    // fills them once.
    setDirectory(directory, 0);
    setFilter(filter, 0);
    readLayout("filesel.zen");
    applyResize(1.0f, 1.0f);
    registerCallback("SelectDir", new _CbSelectDir);
    registerCallback("SelectFile", new _CbSelectFile);
    registerCallback("InputFile", new _CbOk);
    registerCallback("ChangeDir", new _CbChangeDir);
    registerCallback("reset", new _CbReset);

    beginDrawing();
    ZenStringList *const folders = listIn(this, "dirlist"), *const files = listIn(this, "filelist");
    for (ZenStringList* const list : {folders, files})
        if (list) {
            list->exclusive(1);
            list->translates(0);
        }
    if (files)
        files->setSecondaryCallback(new _CbSelectFile);
    reset();
    setResult(nullptr);
    flushDrawing(1);
}

void ZenFileSelector::show()
{
    const ZenWatch<ZenView> exists(this);
    // Calling this for a selector that is in use keeps what the user has typed so far; a fresh
    // answer is prepared just for a new question.
    if (m_isNew || _ZenWasLeft_(this)) {
        const ZenBracket bracket(this);
        auto* const field = ZenFindActor<ZenTextField>(this, "filetext");
        if (field && !*getResult()) // Cancel has cleared the field
            setResult(nullptr);
        m_isNew = false;
        // An earlier OK must not count for this question.
        m_applied = 0;
        // The selection starts behind the folder, so typing replaces just the name: for
        // "/usr/lib/a.txt" it starts at 9.
        const std::size_t name = field ? _ZenSplitPath_(getResult()).directory.size() : 0;
        _ZenOfferAnswer_(this, field, static_cast<int>(name));
    }
    // The bracket has ended by now, and a redraw at its end may have deleted the selector.
    if (exists)
        ZenDialog::show();
}

// The loop in wait() sees that the dialog is hidden only after this has returned, so get() finds
// m_applied set.
void ZenFileSelector::apply()
{
    hide();
    m_applied = 1;
    m_isNew = true;
}

void ZenFileSelector::cancel()
{
    m_applied = 0;
    m_isNew = true;
    hide();
    // The empty field is what show() recognizes later, to put the folder there again.
    _ZenClearAnswer_(this, ZenFindActor<ZenTextField>(this, "filetext"), listIn(this, "filelist"));
}

// What the program asks for anew has no half-typed answer yet.
void ZenFileSelector::change(std::string& part, const std::string& value)
{
    // A value that stays the same, or a change while the dialog is shown, leaves m_isNew as it
    // was, so the typed text is kept.
    m_isNew |= !isShown() && part != value;
    part = value;
}

void ZenFileSelector::setLabel(const char* title)
{
    change(m_label, title ? title : "");
    setTitle(title);
}

void ZenFileSelector::setDirectory(const char* directory, unsigned long resets)
{
    std::string name = directory ? directory : "";
    if (!m_directory.empty() && name == m_directory)
        return;
    // A relative name starts at the current folder of the process: "sub" in "/home" becomes
    // "/home/sub/". An empty or null name gives the current folder itself.
    if (name.empty() || name[0] != '/') {
        std::error_code error;
        std::string here = std::filesystem::current_path(error).string();
        if (!name.empty() && !here.ends_with('/'))
            here += '/';
        name.insert(0, here);
    }
    change(m_directory, _ZenNormalizeDirectory_(name));
    if (resets)
        reset();
}

void ZenFileSelector::setFilter(const char* filter, unsigned long resets)
{
    // A null or empty filter shows all files.
    const std::string pattern = filter && *filter ? filter : "*";
    if (pattern == m_filter)
        return;
    change(m_filter, pattern);
    if (resets)
        reset();
}

void ZenFileSelector::reset()
{
    readDirectory();
}

bool ZenFileSelector::readDirectory()
{
    setText(this, "dirtext", m_directory + m_filter);
    // The pointer closes the folder on each way out; closedir() is not called if opendir() gave
    // null.
    const std::unique_ptr<DIR, int (*)(DIR*)> directory(opendir(m_directory.c_str()), closedir);
    if (!directory) {
        ZenError("ZenFileSelector::reset: Bad Directory (%s)", m_directory.c_str());
        return false;
    }
    Names folders, files;
    while (const dirent* const entry = readdir(directory.get())) {
        // Copied, because the next readdir() may overwrite the entry.
        const std::string name = entry->d_name;
        // Most file systems tell what is a file; asking for each takes long over a network.
        if (entry->d_type != DT_REG && _ZenIsDirectory_(m_directory + name)) {
            // The filter does not apply to folders. "." is left out, and so is ".." at the root,
            // where it leads nowhere.
            if (name != "." && (name != ".." || m_directory != "/"))
                folders.push_back(name);
        } else if (_ZenMatchPattern_(name, m_filter))
            files.push_back(name);
    }
    // The lists change only after the folder has been opened, so after a failure they still show
    // the former one.
    beginDrawing();
    fill(listIn(this, "dirlist"), folders);
    fill(listIn(this, "filelist"), files);
    flushDrawing(1);
    return true;
}

void ZenFileSelector::enter(const std::string& directory)
{
    const std::string shown = m_directory;
    setDirectory(directory.c_str(), 0);
    // The second reading also puts the former path back into "dirtext". If the folder is the same
    // as before, another try would just fail again.
    if (!readDirectory() && m_directory != shown) {
        m_directory = shown; // the lists still show the files of this folder
        readDirectory();
    }
    setResult(nullptr);
}

void ZenFileSelector::selectDirectory()
{
    const ZenStringList* const folders = listIn(this, "dirlist");
    if (const char* const name = folders ? folders->getSelection() : nullptr)
        enter(m_directory + name);
}

void ZenFileSelector::selectFile()
{
    const ZenStringList* const files = listIn(this, "filelist");
    if (files && files->getFirstSelectedItem() >= 0)
        setResult(files->getSelection());
}

void ZenFileSelector::changeDirectory()
{
    const auto* const field = ZenFindActor<ZenTextField>(this, "dirtext");
    if (!field || !field->getText())
        return;
    const ZenPathParts parts = _ZenSplitPath_(field->getText());
    // The filter comes first, because enter() reads the folder with it; the 0 avoids reading
    // twice. A typed "/usr" means the filter "usr" in "/", since just what ends with a slash is a
    // folder.
    setFilter(parts.name.c_str(), 0);
    enter(parts.directory);
}

void ZenFileSelector::setResult(const char* name)
{
    auto* const field = ZenFindActor<ZenTextField>(this, "filetext");
    if (!field)
        return;
    // A result that is set while the dialog is hidden belongs to the next question, so show() will
    // select its name.
    m_isNew |= !isShown();
    // The name is taken as relative to the current folder; null leaves the folder alone as the
    // start of an answer.
    const std::string path = m_directory + (name ? name : "");
    field->setText(path.c_str());
    field->setCursorPosition(static_cast<int>(path.size())); // the user types the name there
    field->ensureVisible(static_cast<int>(path.size()));
}

const char* ZenFileSelector::getResult() const
{
    const auto* const field = ZenFindActor<ZenTextField>(this, "filetext");
    return field ? field->getText() : nullptr;
}

const char* ZenFileSelector::get(unsigned long grab, unsigned long atPointer)
{
    // Makes show() clear m_applied, so an answer accepted earlier is not returned again.
    m_isNew = true;
    // ask() has to come first: if it returns false the selector may be deleted, and m_applied must
    // not be read.
    return ask(grab, atPointer) && m_applied ? getResult() : nullptr;
}
