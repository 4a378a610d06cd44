package com.shuotangji.app;

import android.Manifest;
import android.app.Activity;
import android.content.ActivityNotFoundException;
import android.content.ClipData;
import android.content.ContentResolver;
import android.content.ContentValues;
import android.content.Intent;
import android.content.pm.PackageInfo;
import android.content.pm.PackageManager;
import android.content.pm.Signature;
import android.location.Address;
import android.location.Geocoder;
import android.location.LocationManager;
import android.net.Uri;
import android.os.Build;
import android.os.Environment;
import android.provider.MediaStore;
import android.provider.Settings;
import android.text.TextUtils;
import android.webkit.MimeTypeMap;
import androidx.core.app.ActivityCompat;
import androidx.core.content.ContextCompat;
import androidx.core.content.FileProvider;
import androidx.core.location.LocationManagerCompat;
import com.getcapacitor.JSArray;
import com.getcapacitor.JSObject;
import com.getcapacitor.Plugin;
import com.getcapacitor.PluginCall;
import com.getcapacitor.PluginMethod;
import com.getcapacitor.annotation.CapacitorPlugin;
import com.getcapacitor.annotation.Permission;
import com.getcapacitor.annotation.PermissionCallback;
import java.io.File;
import java.io.FileInputStream;
import java.io.FileNotFoundException;
import java.io.IOException;
import java.io.InputStream;
import java.io.OutputStream;
import java.util.ArrayDeque;
import java.util.Arrays;
import java.util.HashSet;
import java.util.LinkedHashSet;
import java.util.List;
import java.util.Locale;
import java.util.Queue;
import java.util.Set;
import java.util.function.Consumer;

/** What the app asks of the phone beside Capacitor's own plugins; src/platform/phone.ts says what each method is for. */
@CapacitorPlugin(
    name = "Phone",
    permissions = {
        // Since Android 12 the exact position can be asked for only together with the rough one.
        @Permission(
            alias = Manifest.permission.ACCESS_FINE_LOCATION,
            strings = { Manifest.permission.ACCESS_FINE_LOCATION, Manifest.permission.ACCESS_COARSE_LOCATION }
        ),
        @Permission(alias = Manifest.permission.CAMERA, strings = { Manifest.permission.CAMERA }),
        @Permission(alias = Manifest.permission.RECORD_AUDIO, strings = { Manifest.permission.RECORD_AUDIO }),
        @Permission(alias = Manifest.permission.READ_EXTERNAL_STORAGE, strings = { Manifest.permission.READ_EXTERNAL_STORAGE }),
        @Permission(alias = Manifest.permission.WRITE_EXTERNAL_STORAGE, strings = { Manifest.permission.WRITE_EXTERNAL_STORAGE })
    }
)
public class Phone extends Plugin {

    @PluginMethod
    public void hideStartPicture(PluginCall call) {
        ((MainActivity) getActivity()).isStarting = false;
        call.resolve();
    }

    /** The build takes the name of its push service from google-services.json. */
    @PluginMethod
    public void pushService(PluginCall call) {
        int id = getContext().getResources().getIdentifier("google_app_id", "string", getContext().getPackageName());
        call.resolve(new JSObject().put("available", id != 0));
    }

    @PluginMethod
    public void openSettings(PluginCall call) {
        String page = call.getString("page", "app");
        Intent settings;
        if ("location".equals(page)) {
            settings = new Intent(Settings.ACTION_LOCATION_SOURCE_SETTINGS);
        } else if ("notifications".equals(page) && Build.VERSION.SDK_INT >= Build.VERSION_CODES.O) {
            settings = new Intent(Settings.ACTION_APP_NOTIFICATION_SETTINGS);
            settings.putExtra(Settings.EXTRA_APP_PACKAGE, getContext().getPackageName());
        } else {
            Uri app = Uri.fromParts("package", getContext().getPackageName(), null);
            settings = new Intent(Settings.ACTION_APPLICATION_DETAILS_SETTINGS, app);
        }
        start(settings, call);
    }

    // Permissions

    /**
     * Android asks one question at a time, and takes any other meanwhile for refused: these wait, and hear what the user
     * has just been asked.
     */
    private final Queue<Consumer<List<String>>> questions = new ArrayDeque<>();

    private boolean isAsking = false;

    @Override
    public void load() {
        // Every request comes by here, also those of other plugins and of the page itself.
        ActivityCompat.setPermissionCompatDelegate(
            new ActivityCompat.PermissionCompatDelegate() {
                @Override
                public boolean requestPermissions(Activity activity, String[] permissions, int requestCode) {
                    return !mayAsk(answered -> {
                        // Nobody is asked the same twice in a row: two parts of the app ask for the position together.
                        if (answered.containsAll(Arrays.asList(permissions))) {
                            int[] answers = new int[permissions.length];
                            for (int i = 0; i < answers.length; i++) {
                                answers[i] = ContextCompat.checkSelfPermission(activity, permissions[i]);
                            }
                            activity.onRequestPermissionsResult(requestCode, permissions, answers);
                        } else {
                            ActivityCompat.requestPermissions(activity, permissions, requestCode);
                        }
                    });
                }

                @Override
                public boolean onActivityResult(Activity activity, int requestCode, int resultCode, Intent data) {
                    return false;
                }
            }
        );
    }

    private synchronized boolean mayAsk(Consumer<List<String>> question) {
        if (isAsking) {
            questions.add(question);
            return false;
        }
        isAsking = true;
        notifyListeners("permissionDialog", new JSObject().put("shown", true));
        return true;
    }

    synchronized void permissionsAnswered(String[] permissions) {
        isAsking = false;
        notifyListeners("permissionDialog", new JSObject().put("shown", false));
        Consumer<List<String>> next = questions.poll();
        if (next != null) next.accept(Arrays.asList(permissions));
    }

    @PluginMethod
    public void permission(PluginCall call) {
        String name = call.getString("name", "");
        boolean canBeAsked = getPermissionStates().containsKey(name);
        if (canBeAsked && !isGranted(name) && call.getBoolean("ask", false)) {
            requestPermissionForAlias(name, call, "tellPermission");
        } else {
            tellPermission(call);
        }
    }

    @PermissionCallback
    private void tellPermission(PluginCall call) {
        call.resolve(new JSObject().put("granted", isGranted(call.getString("name", ""))));
    }

    private boolean isGranted(String permission) {
        boolean isNoLongerAsked =
            (permission.equals(Manifest.permission.READ_EXTERNAL_STORAGE) && Build.VERSION.SDK_INT >= Build.VERSION_CODES.TIRAMISU) ||
            (permission.equals(Manifest.permission.WRITE_EXTERNAL_STORAGE) && Build.VERSION.SDK_INT >= Build.VERSION_CODES.R);
        return isNoLongerAsked || ContextCompat.checkSelfPermission(getContext(), permission) == PackageManager.PERMISSION_GRANTED;
    }

    // Places

    @PluginMethod
    public void locationEnabled(PluginCall call) {
        LocationManager manager = ContextCompat.getSystemService(getContext(), LocationManager.class);
        call.resolve(new JSObject().put("enabled", manager != null && LocationManagerCompat.isLocationEnabled(manager)));
    }

    @PluginMethod
    public void addressOf(PluginCall call) {
        double latitude = call.getDouble("latitude", 0.0);
        double longitude = call.getDouble("longitude", 0.0);
        geocode(call, geocoder -> {
            List<Address> found = geocoder.getFromLocation(latitude, longitude, 1);
            if (found == null || found.isEmpty()) throw new IOException("no address");
            Address address = found.get(0);
            return new JSObject()
                .put("country", text(address.getCountryName()))
                .put("province", text(address.getAdminArea()))
                .put("city", cityOf(address))
                .put("district", text(address.getSubLocality()))
                .put("street", text(address.getThoroughfare()))
                .put("streetNum", text(address.getSubThoroughfare()))
                .put("poiName", text(address.getFeatureName()));
        });
    }

    @PluginMethod
    public void placesNamed(PluginCall call) {
        String text = call.getString("text", "");
        geocode(call, geocoder -> {
            List<Address> found = geocoder.getFromLocationName(text, 10);
            JSArray places = new JSArray();
            if (found == null) throw new IOException("no answer");
            for (Address address : found) {
                // A city that is its own province is named once.
                Set<String> parts = new LinkedHashSet<>(
                    Arrays.asList(
                        text(address.getAdminArea()),
                        cityOf(address),
                        text(address.getSubLocality()),
                        text(address.getThoroughfare()),
                        text(address.getSubThoroughfare())
                    )
                );
                places.put(
                    new JSObject()
                        .put("name", address.getFeatureName() == null ? text : address.getFeatureName())
                        .put("address", TextUtils.join("", parts))
                        .put("latitude", address.getLatitude())
                        .put("longitude", address.getLongitude())
                );
            }
            return new JSObject().put("places", places);
        });
    }

    private interface Question {
        JSObject ask(Geocoder geocoder) throws IOException;
    }

    /** It waits for the line, and other calls do not wait for it. */
    private void geocode(PluginCall call, Question question) {
        if (!Geocoder.isPresent()) {
            call.reject("this phone has no geocoder");
            return;
        }
        new Thread(() -> {
            try {
                call.resolve(question.ask(new Geocoder(getContext(), Locale.CHINA)));
            } catch (IOException | RuntimeException failure) {
                call.reject(failure.getMessage(), failure);
            }
        })
            .start();
    }

    private static String cityOf(Address address) {
        return text(address.getLocality() == null ? address.getSubAdminArea() : address.getLocality());
    }

    private static String text(String part) {
        return part == null ? "" : part;
    }

    // Files

    @PluginMethod
    public void saveToAlbum(PluginCall call) {
        String permission = Manifest.permission.WRITE_EXTERNAL_STORAGE;
        if (Build.VERSION.SDK_INT >= Build.VERSION_CODES.Q || isGranted(permission)) save(call);
        else requestPermissionForAlias(permission, call, "saveIfAllowed");
    }

    @PermissionCallback
    private void saveIfAllowed(PluginCall call) {
        if (isGranted(Manifest.permission.WRITE_EXTERNAL_STORAGE)) getBridge().execute(() -> save(call));
        else call.reject("the user does not allow it");
    }

    private void save(PluginCall call) {
        ContentResolver album = getContext().getContentResolver();
        Uri entry = null;
        try {
            File picture = fileOf(call, "path");
            ContentValues about = new ContentValues();
            about.put(MediaStore.MediaColumns.DISPLAY_NAME, picture.getName());
            about.put(MediaStore.MediaColumns.MIME_TYPE, typeOf(picture));
            if (Build.VERSION.SDK_INT >= Build.VERSION_CODES.Q) {
                about.put(MediaStore.MediaColumns.RELATIVE_PATH, Environment.DIRECTORY_PICTURES);
            }
            entry = album.insert(MediaStore.Images.Media.EXTERNAL_CONTENT_URI, about);
            if (entry == null) throw new IOException("the album takes no picture");
            copy(picture, album.openOutputStream(entry));
            call.resolve();
        } catch (IOException | RuntimeException failure) {
            if (entry != null) album.delete(entry, null, null);
            call.reject(failure.getMessage(), failure);
        }
    }

    private static void copy(File from, OutputStream to) throws IOException {
        try (InputStream source = new FileInputStream(from); OutputStream target = to) {
            byte[] part = new byte[65536];
            for (int size = source.read(part); size >= 0; size = source.read(part)) target.write(part, 0, size);
        }
    }

    @PluginMethod
    public void openDocument(PluginCall call) {
        try {
            File document = fileOf(call, "path");
            start(readable(new Intent(Intent.ACTION_VIEW).setDataAndType(lent(document), typeOf(document))), call);
        } catch (FileNotFoundException | IllegalArgumentException failure) {
            call.reject(failure.getMessage(), failure);
        }
    }

    /** The system's installer checks the signature too, and would take another app as gladly as this one. */
    @PluginMethod
    public void installPackage(PluginCall call) {
        try {
            File file = fileOf(call, "path");
            PackageManager packages = getContext().getPackageManager();
            PackageInfo installed = packages.getPackageInfo(getContext().getPackageName(), PackageManager.GET_SIGNATURES);
            PackageInfo offered = packages.getPackageArchiveInfo(file.getPath(), PackageManager.GET_SIGNATURES);
            if (offered == null || !installed.packageName.equals(offered.packageName) || !signersOf(installed).equals(signersOf(offered))) {
                call.reject("the package is not this app");
                return;
            }
            start(readable(new Intent(Intent.ACTION_VIEW).setDataAndType(lent(file), "application/vnd.android.package-archive")), call);
        } catch (FileNotFoundException | PackageManager.NameNotFoundException | IllegalArgumentException failure) {
            call.reject(failure.getMessage(), failure);
        }
    }

    private static Set<Signature> signersOf(PackageInfo info) throws FileNotFoundException {
        if (info.signatures == null || info.signatures.length == 0) throw new FileNotFoundException("the package is not signed");
        return new HashSet<>(Arrays.asList(info.signatures));
    }

    private static File fileOf(PluginCall call, String key) throws FileNotFoundException {
        String path = Uri.parse(call.getString(key, "")).getPath();
        File file = new File(path == null ? "" : path);
        if (!file.isFile()) throw new FileNotFoundException("no such file");
        return file;
    }

    private static String typeOf(File file) {
        String ending = file.getName().substring(file.getName().lastIndexOf('.') + 1);
        String type = MimeTypeMap.getSingleton().getMimeTypeFromExtension(ending.toLowerCase(Locale.ROOT));
        return type == null ? "application/octet-stream" : type;
    }

    /** The address under which another app may read a file of this one. */
    private Uri lent(File file) {
        return FileProvider.getUriForFile(getContext(), getContext().getPackageName() + ".fileprovider", file);
    }

    private static Intent readable(Intent intent) {
        return intent.addFlags(Intent.FLAG_GRANT_READ_URI_PERMISSION);
    }

    private void start(Intent intent, PluginCall call) {
        try {
            getActivity().startActivity(intent);
            call.resolve();
        } catch (ActivityNotFoundException failure) {
            call.reject("no app for this", failure);
        }
    }

    // WeChat. Its own kit is not part of this project: with it, logins and mini programs are put in here, and shares go
    // straight to the friend or the moments that `scene` names. Until then the system asks who is to get them.

    @PluginMethod
    public void outsideProviders(PluginCall call) {
        call.resolve(new JSObject().put("providers", new JSArray()));
    }

    @PluginMethod
    public void outsideLogin(PluginCall call) {
        call.unavailable("暂不支持微信登录");
    }

    @PluginMethod
    public void outsideUser(PluginCall call) {
        call.unavailable("暂不支持微信登录");
    }

    @PluginMethod
    public void openMiniProgram(PluginCall call) {
        call.unavailable("no mini programs without WeChat's kit");
    }

    @PluginMethod
    public void shareToWeixin(PluginCall call) {
        String title = call.getString("title", "");
        String link = call.getString("link");
        Uri picture = null;
        try {
            picture = lent(fileOf(call, "picture"));
        } catch (FileNotFoundException | IllegalArgumentException failure) {
            if (link == null) {
                call.reject(failure.getMessage(), failure);
                return;
            }
        }
        Intent share = readable(new Intent(Intent.ACTION_SEND)).putExtra(Intent.EXTRA_TITLE, title);
        if (link == null) share.setType("image/*").putExtra(Intent.EXTRA_STREAM, picture);
        else share.setType("text/plain").putExtra(Intent.EXTRA_TEXT, title + "\n" + link);
        // Beside a link the picture is what the user sees of it while he chooses.
        if (picture != null) share.setClipData(ClipData.newRawUri(title, picture));
        start(Intent.createChooser(share, title), call);
    }
}
